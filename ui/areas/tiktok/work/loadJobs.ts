import { listOf } from '../../../../common/checks'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import { uploadJob } from '../../../../common/tiktok'
import { mayBeOnTikTok } from '../../../../common/tiktok/outcome'
import {
  invokeListProjects,
  invokeTiktokJobsList,
  invokeTiktokPlanList,
} from '../../../client/ipcClient'
import { unsavedText } from '../../../project/backgroundSaves'
import { isFinished, withoutOld } from './jobList'
import { JOBS, withoutCopies } from './moveVideos'
import { knowPostedVideos, rememberPostedVideo } from './postedVideos'
import { daysLater } from './schedule'
import { readStarted } from './startedVideos'
import { readQuota, type TikTokStore } from './tiktokStore'
import { holdsFrom } from './waits'

/** Learns all that decides on what is posted. Fails while any of it can't be read. */
export async function loadJobs(store: TikTokStore): Promise<void> {
  const { jobs, jobsElsewhere, plan, holds, project } = store
  const [{ stored, planned }] = await Promise.all([
    readElsewhere(store),
    readQuota(store),
    readStarted(store),
    knowPostedVideos(),
  ])
  const unsaved = parseJsonOrNull(unsavedText(project.dir, JOBS) ?? '')
  jobs.set(withoutOld(listOf(uploadJob).catch(stored).parse(unsaved)))
  // What was met in another project lately is probably still so.
  const yesterday = daysLater(Date.now(), -1)
  const lately = jobsElsewhere.get().filter(({ updatedAt }) => Date.parse(updatedAt) > yesterday)
  holds.set(holdsFrom([...lately, ...jobs.get()]))
  plan.set(planned)
  withoutCopies(store)
  // The browser may have lost them when the application was killed.
  const ownJobs = jobs.get().map((job) => ({ ...job, projectId: project.id }))
  for (const job of [...ownJobs, ...jobsElsewhere.get()]) {
    if (mayBeOnTikTok(job)) rememberPostedVideo(job, job.projectId)
  }
}

/** Learns what other projects are about to post. Answers what is kept for this one. */
export async function readElsewhere(store: TikTokStore) {
  const { jobsElsewhere, planElsewhere, projectNames, project, takenUpAt } = store
  const [{ [project.id]: stored = [], ...jobsOfOthers }, plan, projects] = await Promise.all([
    invokeTiktokJobsList(),
    invokeTiktokPlanList({}),
    invokeListProjects(),
  ])
  takenUpAt.set(projects.find(({ id }) => id === project.id)?.takenUpAt ?? 0)
  const others = projects.filter(({ id }) => id !== project.id) // without those that were removed
  const isThere = ({ projectId }: { projectId: string }) =>
    others.some(({ id }) => id === projectId)
  projectNames.set(Object.fromEntries(others.map(({ id, name }) => [id, name])))
  planElsewhere.set(plan.filter(isThere))
  jobsElsewhere.set(
    Object.entries(jobsOfOthers)
      .flatMap(([projectId, jobs]) => jobs.map((job) => ({ ...job, projectId })))
      .filter((job) => isFinished(job) || isThere(job)),
  )
  return { stored, planned: plan.filter(({ projectId }) => projectId === project.id) }
}
