import { listOf } from '../../../../common/checks'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import { uploadJob } from '../../../../common/tiktok'
import {
  invokeListProjects,
  invokeTiktokJobsList,
  invokeTiktokPlanList,
} from '../../../client/ipcClient'
import { unsavedText } from '../../../project/backgroundSaves'
import { mayBeOnTikTok, withoutOld } from './jobList'
import { JOBS, withoutCopies } from './moveVideos'
import { rememberPostedVideo } from './postedVideos'
import { readQuota, type TikTokStore } from './tiktokStore'

/** Learns all that decides on what is posted. Fails while any of it can't be read. */
export async function loadJobs(store: TikTokStore): Promise<void> {
  const { jobs, jobsElsewhere, plan, planElsewhere, project } = store
  const [{ [project.id]: stored = [], ...jobsOfOthers }, planned, projects] = await Promise.all([
    invokeTiktokJobsList(),
    invokeTiktokPlanList({}),
    invokeListProjects(),
    readQuota(store),
  ])
  const unsaved = parseJsonOrNull(unsavedText(project.dir, JOBS) ?? '')
  jobs.set(withoutOld(listOf(uploadJob).catch(stored).parse(unsaved)))
  plan.set(planned.filter(({ projectId }) => projectId === project.id))
  const others = projects.filter(({ id }) => id !== project.id) // without those that were removed
  planElsewhere.set(planned.filter(({ projectId }) => others.some(({ id }) => id === projectId)))
  jobsElsewhere.set(Object.values(jobsOfOthers).flat())
  withoutCopies(store)
  // The browser may have lost them when the application was killed.
  for (const job of [...jobs.get(), ...jobsElsewhere.get()]) {
    if (mayBeOnTikTok(job)) rememberPostedVideo(job)
  }
}
