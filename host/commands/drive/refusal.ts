import type { TransferProblem } from '../../../common/drive'
import { DriveUploadError } from '../../lib/errors'

const LONGEST_REASON = 200

/** What an answer says of a file that is to be downloaded. */
const DOWNLOAD_PROBLEMS: Record<number, TransferProblem | undefined> = {
  401: 'accessExpired',
  403: 'noAccess',
  404: 'notInDrive',
}

/** Google may repeat the request in what it says, so the request's secrets are taken out. */
export function refusal(
  work: 'upload' | 'download',
  status: number,
  said: string,
  secrets: string[],
) {
  const shown = secrets.reduce((shown, secret) => shown.replaceAll(secret, '…'), said)
  const message = `Drive ${work} failed (${status}): ${shown.slice(0, LONGEST_REASON)}`
  const reason = work === 'download' ? DOWNLOAD_PROBLEMS[status] : undefined
  return new DriveUploadError({ message, reason })
}
