import type { UploadJob } from '../../../common/tiktok'
import {
  invokeFsExists,
  invokeGetProjectDir,
  invokeListProjects,
  invokeTiktokJobsList,
  invokeTiktokPlanList,
} from '../../client/ipcClient'
import { describeError, logError } from '../../client/logging'
import { isReplacedBy } from '../../project/outputNames'
import { lookAtProjectDraft } from '../../project/projectDraft'
import { asIn, composeDraftFile } from './work/composeDraft'
import { NO_PROFILE } from './work/draftActions'
import { isAccepted, isFinished } from './work/jobList'
import { findProfile, knowProfiles } from './work/tiktokProfiles'

/** A video that is still to be posted, today or later. */
export interface WaitingVideo {
  id: string
  path: string
  projectId: string
  profileId: string
  /** The user has not started it yet. */
  isDraft: boolean
}

/** Those that were started, from all projects. */
export async function listStarted(): Promise<WaitingVideo[]> {
  const [plan, jobs] = await Promise.all([invokeTiktokPlanList({}), invokeTiktokJobsList()])
  const queued = Object.entries(jobs).flatMap(([projectId, ofProject]) =>
    ofProject.filter((job) => !isFinished(job)).map((job) => ({ ...job, projectId })),
  )
  return [...queued, ...plan].map(({ id, videoPath: path, projectId, profileId }) => ({
    id,
    path,
    projectId,
    profileId,
    isDraft: false,
  }))
}

/** The latest posts of these files, or of those in these folders, that TikTok has and is yet to show. */
export async function listAcceptedAt(paths: string[]): Promise<UploadJob[]> {
  const jobs = Object.values(await invokeTiktokJobsList()).flat()
  const accepted = jobs.filter(
    (job) => isAccepted(job) && paths.some((path) => isReplacedBy(path, job.videoPath)),
  )
  const placeOf = ({ profileId, videoPath }: UploadJob) => `${profileId} ${videoPath}`
  return [...new Map(accepted.toReversed().map((job) => [placeOf(job), job])).values()]
}

/** Those in the drafts of all projects that can be read. */
export async function listDrafted(): Promise<WaitingVideo[]> {
  const [projects] = await Promise.all([invokeListProjects(), knowProfiles()])
  const ofProject = async (projectId: string): Promise<WaitingVideo[]> => {
    const dir = await invokeGetProjectDir(projectId)
    const stored = await lookAtProjectDraft(dir, 'tiktok-compose', composeDraftFile)
    return Object.entries(stored ? asIn(dir, stored).drafts : {}).flatMap(
      ([profileId, { videos }]) =>
        // Nobody sees the draft of an account that was removed.
        profileId === NO_PROFILE || findProfile(profileId)
          ? videos.map(({ id, path }) => ({ id, path, projectId, profileId, isDraft: true }))
          : [],
    )
  }
  return (await Promise.all(projects.map(({ id }) => ofProject(id).catch(() => [])))).flat()
}

/** Those that are one of these files, or lie in one of these folders, and are still there. */
export async function listWaitingAt(paths: string[]): Promise<WaitingVideo[]> {
  if (paths.length === 0) return []
  const unread = (error: unknown): WaitingVideo[] => {
    logError(`[tiktok:waiting] ${describeError(error)}`)
    return []
  }
  const [started, drafted] = await Promise.all([
    listStarted().catch(unread),
    listDrafted().catch(unread),
  ])
  // What is just being started is in both.
  const videos = new Map([...drafted, ...started].map((video) => [video.id, video]))
  const found = [...videos.values()].filter((video) =>
    paths.some((path) => isReplacedBy(path, video.path)),
  )
  const exist = await Promise.all(found.map(({ path }) => invokeFsExists(path).catch(() => true)))
  return found.filter((_, index) => exist[index])
}
