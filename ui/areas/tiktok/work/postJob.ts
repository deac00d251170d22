import { fileProblemIn, isFailure } from '../../../../common/errors'
import type { FileProblem } from '../../../../common/media'
import type { UploadJob, UploadLedgerEntry, UploadStartRequest } from '../../../../common/tiktok'
import type { UploadErrorCode } from '../../../../common/tiktok/outcome'
import {
  invokeFsExists,
  invokeTiktokSiteAnswers,
  invokeTiktokUploadJobStates,
} from '../../../client/ipcClient'
import { folderOf } from '../../../kit/format'
import { isHeldFile } from './heldFiles'
import { isFinished, isQueued, withJobChange, withTimesAhead } from './jobList'
import { sourceKeyOf } from './postedVideos'
import { SCHEDULE_LEAD_MS, scheduledAt } from './schedule'
import { accountOf, readStarted } from './startedVideos'
import { startBefore } from './startsIn'
import { invokeTiktokUploadStart } from './tiktokClient'
import { findProfile, learntFrom, type TikTokProfile, updateProfile } from './tiktokProfiles'
import { type TikTokStore, takenTimes } from './tiktokStore'
import { endPosted } from './videoPlace'
import { isUnclear, isUploadErrorCode } from './waits'

/** What became of a video for which the host does nothing any more. */
export type PostEnd =
  | { kind: 'posted'; postUrl: string | null }
  | { kind: 'failed'; code: UploadErrorCode; reason: string | null }

const ASK_AGAIN_AFTER_MS = 1000
/** So often a time that TikTok finds too soon gives way to a later one. */
const MOST_LATER_TIMES = 3
const LATER_MS = 5 * 60_000

/**
 * Posts a video, unless the ledger tells that this may have happened, or it is on TikTok by now. It may be under way
 * already, from before the page was loaded again. Null where its file is just being replaced, so that it waits.
 */
export async function postJob(
  store: TikTokStore,
  id: string,
  signal: AbortSignal,
): Promise<PostEnd | null> {
  const { jobs, slowUploadMs } = store
  const find = () => jobs.get().find((job) => job.id === id)
  for (let tries = 1; ; tries++) {
    const known = endIn(await lastWord(id, signal))
    if (known) return known
    const sourceKey = await sourceKeyOf(find()?.videoPath ?? '')
    const deafness = await hearOthers(store)
    signal.throwIfAborted()

    const startedAt = Date.now()
    const taken = takenTimes(store, find()?.profileId ?? '')
    jobs.set((all) => withTimesAhead(all, id, taken, startedAt + slowUploadMs.get()))
    const job = find()
    if (!job || job.isCancelled || isFinished(job)) return failed('TikTokAborted')
    const profile = findProfile(job.profileId)
    if (!profile) return failed('TikTokLoginExpired')
    const posted = endPosted(store, { ...job, sourceKey })
    if (posted) return failed(posted.code, posted.reason)
    if (isQueued(job) && isHeldFile(job.videoPath)) return null
    if (deafness) return failed('ProjectAway', deafness)
    const theirs = startBefore(store.started.get(), { ...job, sourceKey })
    if (theirs) return failed('StartedElsewhere', accountOf(theirs))
    const isQuiet = isUnattended(store, profile.id)
    jobs.set((all) => withJobChange(all, id, { status: 'launching', errorCode: null, sourceKey }))
    try {
      const { postUrl, account } = await invokeTiktokUploadStart({
        ...requestFor(job, profile),
        isQuiet,
      })
      if (account) updateProfile(profile.id, learntFrom(account))
      return { kind: 'posted', postUrl }
    } catch (error) {
      const isTooSoon =
        isFailure(error, 'TikTokScheduleNotApplied') &&
        (scheduledAt(job.settings) ?? Infinity) < Date.now() + SCHEDULE_LEAD_MS
      if (isTooSoon && tries <= MOST_LATER_TIMES) {
        const needed = Date.now() - startedAt + tries * LATER_MS
        slowUploadMs.set((before) => Math.max(before, needed))
        continue
      }
      return endIn(await lastWord(id, signal)) ?? (await causeOf(error, store, job, profile))
    }
  }
}

/** Learns what other computers have started by now, or answers why that is not to be known. */
async function hearOthers(store: TikTokStore): Promise<FileProblem | null> {
  try {
    await readStarted(store)
    return store.started.get().isUnread ? 'NO_ANSWER' : null
  } catch (error) {
    return fileProblemIn(error) ?? 'NO_ANSWER'
  }
}

/**
 * TikTok has asked for a person, and nobody came. Until the user asks for another try, no window comes forward, also
 * after a restart or in another project.
 */
function isUnattended({ jobs, holds }: TikTokStore, profileId: string) {
  const { code, isAsked = false } = holds.get()[profileId] ?? {}
  const own = jobs.get().filter((job) => job.profileId === profileId)
  return !isAsked && [code, ...own.map(({ errorCode }) => errorCode)].includes('TikTokPersonNeeded')
}

const requestFor = (job: UploadJob, profile: TikTokProfile): UploadStartRequest => ({
  jobId: job.id,
  profileId: profile.id,
  tiktokUsername: profile.username,
  tiktokUserId: profile.userId,
  userDataDir: profile.userDataDir,
  proxy: profile.proxy,
  videoPath: job.videoPath,
  caption: job.caption,
  settings: job.settings,
})

/** In the middle of an upload, a lost connection or drive only reads as a failed upload. */
async function causeOf(
  error: unknown,
  { project }: TikTokStore,
  { videoPath }: UploadJob,
  { proxy }: TikTokProfile,
): Promise<PostEnd> {
  const name = error instanceof Error ? error.name : null
  const code = isUploadErrorCode(name) ? name : 'TikTokUploadFailed'
  const isRefused = isFailure(error, 'TikTokUploadFailed') && error.reason === 'VIDEO_REFUSED'
  const reason = isRefused ? 'VIDEO_REFUSED' : (fileProblemIn(error) ?? null)
  if (reason === 'DISK_FULL') return failed('DiskFull', reason)
  if (reason === 'FILE_GONE' || reason === 'NO_ANSWER') {
    const isThere = (folder: string) => invokeFsExists(folder).catch(() => false)
    if (!(await isThere(project.dir))) return failed('ProjectAway', 'PROJECT_GONE')
    return (await isThere(folderOf(videoPath)))
      ? failed(code, reason)
      : failed('DriveAway', 'NO_ANSWER')
  }
  // Behind a proxy, TikTok may answer where it doesn't without.
  const isOffline =
    !reason && !proxy && isUnclear(code) && !(await invokeTiktokSiteAnswers().catch(() => true))
  return failed(isOffline ? 'TikTokOffline' : code, reason)
}

const failed = (code: UploadErrorCode, reason: string | null = null): PostEnd => ({
  kind: 'failed',
  code,
  reason,
})

/** What the ledger says when the host has ended the job. It is asked until it answers: no word isn't "no". */
async function lastWord(jobId: string, signal: AbortSignal) {
  for (;;) {
    const states = await invokeTiktokUploadJobStates().catch(() => null)
    signal.throwIfAborted()
    if (states && !states.active.includes(jobId)) return states.ledger[jobId]
    await pause(ASK_AGAIN_AFTER_MS, signal)
  }
}

/** Whatever else is said, once Post was pressed the video may be on TikTok. */
function endIn(entry?: UploadLedgerEntry): PostEnd | null {
  if (entry?.phase === 'completed') return { kind: 'posted', postUrl: entry.postUrl }
  return entry?.phase === 'post_clicked' ? failed('InterruptedAfterPost') : null
}

async function pause(ms: number, signal: AbortSignal) {
  await new Promise((resolve) => setTimeout(resolve, ms))
  signal.throwIfAborted()
}
