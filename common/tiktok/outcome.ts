import type { PostFailures } from '../errors'
import type { UploadJob } from '../tiktok'

/** Why a video was not posted, or waits: as the host says, or as the page finds out. */
export type UploadErrorCode =
  | keyof PostFailures
  /** Post was pressed, and nobody knows what came of it. */
  | 'InterruptedAfterPost'
  | 'TikTokOffline'
  /** The project's folder, with its drive. */
  | 'ProjectAway'
  /** The folder of the video alone. */
  | 'DriveAway'
  | 'DiskFull'
  /** By another account. A video goes to one only. */
  | 'PostedElsewhere'
  | 'PostedAlready'
  /** TikTok takes others of its account. */
  | 'VideoNotTaken'
  /** Another project is about to post it. */
  | 'WaitsElsewhere'
  /** Another computer has it in its queue, or has posted it. */
  | 'StartedElsewhere'
  /** Another computer has taken it out of its draft, perhaps to post it. */
  | 'TakenElsewhere'

/** What became of a post. */
export type PostOutcome =
  | 'posted'
  /** Post was pressed, and nobody knows more. It counts as posted. */
  | 'unsure'
  /** Another account, project or computer has it, or this account has had it before. */
  | 'elsewhere'
  /** TikTok wants none of the video itself. */
  | 'refused'
  /** It was surely not posted, and goes on from its draft. */
  | 'backInDraft'
  /** The user did that to this one alone, and can have it posted after all. */
  | 'cancelled'

type Codes = ReadonlySet<string | null>
const ELSEWHERE: Codes = new Set<UploadErrorCode>([
  'PostedElsewhere',
  'PostedAlready',
  'WaitsElsewhere',
  'StartedElsewhere',
  'TakenElsewhere',
])

export interface PostFields extends Pick<UploadJob, 'errorCode' | 'errorReason' | 'backInDraft'> {
  /** `scheduled` waits for its day. */
  status: UploadJob['status'] | 'scheduled'
}

/** Null for what waits, or is being posted. */
export function outcomeOf(post: PostFields): PostOutcome | null {
  const { status, errorCode, errorReason, backInDraft } = post
  if (status === 'completed') return 'posted'
  if (status !== 'failed' && status !== 'cancelled') return null
  if (errorCode === 'InterruptedAfterPost') return 'unsure'
  if (backInDraft) return 'backInDraft'
  if (status === 'cancelled') return 'cancelled'
  if (ELSEWHERE.has(errorCode)) return 'elsewhere'
  const isRefused = errorCode === 'TikTokCopyrightBlocked' || errorReason === 'VIDEO_REFUSED'
  return isRefused ? 'refused' : 'backInDraft'
}

/** For its turn or its day. */
export const isWaiting = ({ status }: Pick<PostFields, 'status'>): boolean =>
  status === 'queued' || status === 'scheduled'

export const isUnderWay = ({ status }: Pick<PostFields, 'status'>): boolean =>
  status === 'launching' || status === 'uploading' || status === 'posting'

/** Post was pressed, and TikTok has not refused it. */
export function mayBeOnTikTok(post: PostFields): boolean {
  const outcome = outcomeOf(post)
  return outcome === 'posted' || outcome === 'unsure'
}
