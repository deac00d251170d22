import type { TFunction } from 'i18next'
import type { FileProblem } from '../../../../common/media'
import type { UploadErrorCode } from '../../../../common/tiktok/outcome'
import en from '../../../i18n/en.json'
import { fileProblemText } from '../../../media/fileProblems'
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
