/*
 * Turns whatever a Drive operation threw into a catalogue key for the user. The reason of a failed
 * upload or download goes first, then the status and code of a `DriveApiError`.
 */
import type { TransferProblem } from '../../../../common/drive'
import { isFailure } from '../../../../common/errors'
import { DriveApiError } from './driveClient'

/** The catalogue's text for why Drive didn't do what it should. */
export type DriveProblem =
  | 'settings.driveStorageFull'
  | 'settings.driveReauth'
  | 'settings.driveConnect'
  | 'settings.driveDenied'
  | 'settings.driveFailed'
  | 'drive.disconnectFailed'
  | 'auth.sessionEnded'
  | `drive.problem.${TransferProblem | 'projectGone' | 'unknown'}`

const PROBLEMS = new Map<string, DriveProblem>([
  ['NETWORK', 'drive.problem.offline'],
  ['STORAGE_FULL', 'settings.driveStorageFull'],
  ['REAUTH_REQUIRED', 'drive.problem.accessExpired'],
  ['NOT_CONNECTED', 'settings.driveConnect'],
])

/** Why a file was not backed up or not imported. */
export function driveErrorKey(failure: unknown): DriveProblem {
  if (isFailure(failure, 'DriveUploadError') && failure.reason) {
    return `drive.problem.${failure.reason}`
  }
  if (!(failure instanceof DriveApiError)) return 'drive.problem.unknown'
  // The status outranks the code: a 401 is `auth.sessionEnded` even with "REAUTH_REQUIRED".
  // Unlisted codes, such as "UNKNOWN" from an empty 500, end as `drive.problem.unknown`.
  return failure.status === 401
    ? 'auth.sessionEnded'
    : PROBLEMS.get(failure.code) || 'drive.problem.unknown'
}
