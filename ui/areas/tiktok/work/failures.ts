import type { TFunction } from 'i18next'
import { type FailureName, fileProblemIn, isFailure } from '../../../../common/errors'
import type { FileProblem } from '../../../../common/media'
import type { UploadErrorCode } from '../../../../common/tiktok/outcome'
import en from '../../../i18n/en.json'
import { fileProblemText } from '../../../media/fileProblems'
import type { ProfileProblem } from './profileActions'
import type { AccountWait } from './waits'

/** What has words of its own. The others always come with a `FileProblem`, which says it all. */
type ToldCode = Exclude<
  UploadErrorCode | AccountWait['code'],
  'ProjectAway' | 'DriveAway' | 'DiskFull'
>
const WORDS: Record<ToldCode, string> = en.tiktok.uploader.errors

/** A later version may have stored other codes. */
const isTold = (code: string): code is ToldCode => Object.hasOwn(WORDS, code)

/** Says why a video was not posted, or waits. A reason is a `FileProblem`, or names another place of the video. */
export const failureText = (t: TFunction, code: string, reason: string | null): string =>
  fileProblemText((reason ?? undefined) as FileProblem | undefined) ??
  (isTold(code)
    ? t(`tiktok.uploader.errors.${code}`, { where: reason ?? '' })
    : t('tiktok.uploader.status.failed'))

/** Failures with an account that the user can do something about. */
const KNOWN = [
  'TikTokRuntimeMissing',
  'TikTokLaunchFailed',
  'TikTokLoginExpired',
  'TikTokRateLimited',
  'TikTokProxyError',
  'TikTokProfileLocked',
  'TikTokNoDisplay',
  'TikTokPersonNeeded',
] as const satisfies FailureName[]

/** Says why an account is not as the user wanted to have it. */
export function problemText(t: TFunction, problem: ProfileProblem): string {
  if (problem.kind === 'otherAccount') {
    return t('tiktok.profiles.otherAccount', { name: problem.username })
  }
  const { error } = problem
  const known = KNOWN.find((name) => isFailure(error, name))
  return (
    fileProblemText(fileProblemIn(error)) ??
    t(known ? `tiktok.uploader.errors.${known}` : 'tiktok.profiles.actionFailed')
  )
}
