import type { TFunction } from 'i18next'
import type { FailureName } from '../../../../common/errors'
import type { FileProblem } from '../../../../common/media'
import en from '../../../i18n/en.json'
import { fileProblemText } from '../../../media/fileProblems'

/** Those of the host by their names. */
export const UPLOAD_ERROR_CODES = [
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
  'TikTokProfileLocked',
  'TikTokPageChanged',
  'TikTokPersonNeeded',
  'TikTokAccountPrivate',
] as const satisfies FailureName[]

export type UploadErrorCode =
  | (typeof UPLOAD_ERROR_CODES)[number]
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

type KnownCode = keyof typeof en.tiktok.uploader.errors
const isKnown = (code: string): code is KnownCode => code in en.tiktok.uploader.errors

/** Says why a video was not posted, or waits. A reason is a `FileProblem`, or names another place of the video. */
export const failureText = (t: TFunction, code: string, reason: string | null): string =>
  fileProblemText((reason ?? undefined) as FileProblem | undefined) ??
  (isKnown(code)
    ? t(`tiktok.uploader.errors.${code}`, { where: reason ?? '' })
    : t('tiktok.uploader.status.failed'))
