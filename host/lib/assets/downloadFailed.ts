/*
 * Sorts a failed download into a reason, which `isOfServer` later reads to decide whether another
 * address is worth asking.
 */
import { RefusedError, WrongLengthError } from '../download'
import { AssetDownloadFailed, IoError, problemOf } from '../errors'
import { isIoFailure } from '../tryIo'

/** Tells why something did not come; `download` keeps what was thrown as the cause. */
export function downloadFailed(error: Error) {
  if (error instanceof AssetDownloadFailed) return error
  const { message, cause } = error
  const failed = (reason: AssetDownloadFailed['reason']) =>
    new AssetDownloadFailed({ message, cause: error, reason })
  const ofDisk = isIoFailure(cause) ? new IoError({ cause }) : error
  // Comes before the `IoError` check, as a full disk that arrives as an `IoError` would otherwise
  // end as `notSaved`.
  if (problemOf(ofDisk) === 'DISK_FULL') return failed('diskFull')
  if (ofDisk instanceof IoError) return failed('notSaved')
  if (cause instanceof RefusedError) return failed('refused')
  return failed(cause instanceof WrongLengthError ? 'damaged' : 'offline')
}
