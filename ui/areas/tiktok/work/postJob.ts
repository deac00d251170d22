import { type FailureName, fileProblemIn, isFailure } from '../../../../common/errors'
import type { UploadJob, UploadLedgerEntry, UploadStartRequest } from '../../../../common/tiktok'
import { invokeFsExists, invokeTiktokUploadJobStates } from '../../../client/ipcClient'
import { withJobChange, withTimesAhead } from './jobList'
import { posterOf, sourceKeyOf } from './postedVideos'
import { SCHEDULE_LEAD_MS, scheduledAt } from './schedule'
import { invokeTiktokUploadStart } from './tiktokClient'
import { findProfile, type TikTokProfile } from './tiktokProfiles'
import type { TikTokStore } from './tiktokStore'

/** Those of the host by their names. */
const UPLOAD_ERROR_CODES = [
  'TikTokRuntimeMissing',
  'TikTokLaunchFailed',
  'TikTokLoginExpired',
  'TikTokRateLimited',
  'TikTokProxyError',
  'TikTokUploadFailed',
  'TikTokAborted',
  'TikTokBrowserClosed',
  'TikTokScheduleNotApplied',
  'TikTokDailyLimitReached',
  'TikTokCopyrightBlocked',
] as const satisfies FailureName[]

export type UploadErrorCode =
  | (typeof UPLOAD_ERROR_CODES)[number]
  /** Post was pressed, and nobody knows what came of it. */
  | 'InterruptedAfterPost'
  /** A video goes to one account only. */
  | 'PostedElsewhere'

/** What became of a video for which the host does nothing any more. */
export type PostEnd =
  | { kind: 'posted'; postUrl: string | null }
  | { kind: 'failed'; code: UploadErrorCode; reason: string | null }

const ASK_AGAIN_AFTER_MS = 1000
const TRY_AGAIN_AFTER_MS = 5000

/**
 * Posts a video, unless the ledger tells that this may have happened. It may be under way already, from
 * before the page was loaded again. Another sign-in or check may have the account's folder for a moment, and
 * the drive of the project may be away.
 */
export async function postJob(
  { project, jobs, slowUploadMs }: TikTokStore,
  id: string,
  signal: AbortSignal,
): Promise<PostEnd> {
  const find = () => jobs.get().find((job) => job.id === id)
  for (;;) {
    const known = endIn(await lastWord(id, signal))
    if (known) return known
    const sourceKey = await sourceKeyOf(find()?.videoPath ?? '')
    signal.throwIfAborted()

    const startedAt = Date.now()
    jobs.set((all) => withTimesAhead(all, id, startedAt + slowUploadMs.get()))
    const job = find()
    if (!job || job.isCancelled) return failed('TikTokAborted')
    const profile = findProfile(job.profileId)
    if (!profile) return failed('TikTokLoginExpired')
    const owner = posterOf(sourceKey)
    if (owner !== undefined && owner !== profile.id) return failed('PostedElsewhere')
    jobs.set((all) => withJobChange(all, id, { status: 'launching', errorCode: null, sourceKey }))
    try {
      const { postUrl } = await invokeTiktokUploadStart(requestFor(job, profile))
      return { kind: 'posted', postUrl }
    } catch (error) {
      const hasNewSession = findProfile(job.profileId)?.userDataDir !== profile.userDataDir
      const isTooLate =
        isFailure(error, 'TikTokScheduleNotApplied') &&
        (scheduledAt(job.settings) ?? Infinity) < Date.now() + SCHEDULE_LEAD_MS
      if (isTooLate) slowUploadMs.set(Date.now() - startedAt)
      const isPassing =
        isTooLate ||
        isFailure(error, 'TikTokProfileLocked') ||
        (await isProjectAway(project.dir, error)) ||
        (isFailure(error, 'TikTokLoginExpired') && hasNewSession)
      if (!isPassing) return endIn(await lastWord(id, signal)) ?? classifyUploadError(error)
      await pause(TRY_AGAIN_AFTER_MS, signal)
    }
  }
}

/** Then all other videos would fail as well. */
async function isProjectAway(projectDir: string, error: unknown) {
  const problem = fileProblemIn(error)
  if (problem !== 'FILE_GONE' && problem !== 'NO_ANSWER') return false
  return !(await invokeFsExists(projectDir).catch(() => false))
}

const requestFor = (job: UploadJob, profile: TikTokProfile): UploadStartRequest => ({
  jobId: job.id,
  profileId: profile.id,
  tiktokUsername: profile.username,
  userDataDir: profile.userDataDir,
  proxy: profile.proxy,
  videoPath: job.videoPath,
  caption: job.caption,
  settings: job.settings,
})

function classifyUploadError(error: unknown): PostEnd {
  const code = UPLOAD_ERROR_CODES.find((name) => isFailure(error, name)) ?? 'TikTokUploadFailed'
  const isRefused = isFailure(error, 'TikTokUploadFailed') && error.reason === 'VIDEO_REFUSED'
  return failed(code, isRefused ? 'VIDEO_REFUSED' : (fileProblemIn(error) ?? null))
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
