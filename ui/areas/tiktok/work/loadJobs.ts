import { listOf } from '../../../../common/checks'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import { uploadJob } from '../../../../common/tiktok'
import { invokeTiktokJobsList, invokeTiktokPlanList } from '../../../client/ipcClient'
import { unsavedText } from '../../../project/backgroundSaves'
import { mayBeOnTikTok, withoutOld } from './jobList'
import { JOBS, withoutCopies } from './moveVideos'
import { rememberPostedVideo } from './postedVideos'
import { readQuota, type TikTokStore } from './tiktokStore'

/** Learns all that decides on what is posted. Fails while any of it can't be read. */
export async function loadJobs(store: TikTokStore): Promise<void> {
  const { jobs, jobsElsewhere, plan, project } = store
  const [{ [project.id]: stored = [], ...others }, planned] = await Promise.all([
    invokeTiktokJobsList(),
    invokeTiktokPlanList({ projectId: project.id }),
    readQuota(store),
  ])
  const unsaved = parseJsonOrNull(unsavedText(project.dir, JOBS) ?? '')
  jobs.set(withoutOld(listOf(uploadJob).catch(stored).parse(unsaved)))
  plan.set(planned)
  jobsElsewhere.set(Object.values(others).flat())
  withoutCopies(store)
  // The browser may have lost them when the application was killed.
  for (const job of [...jobs.get(), ...jobsElsewhere.get()]) {
    if (mayBeOnTikTok(job)) rememberPostedVideo(job)
  }
}
