import type { TransferProblem } from '../../../common/drive'
import { isFailure } from '../../../common/errors'
import { DriveApiError } from './driveClient'

/** The catalogue's text for why Drive didn't do what it should. */
export type DriveProblem =
  | 'settings.driveStorageFull'
  | 'settings.driveReauth'
  | 'settings.driveConnect'
  | 'settings.driveDenied'
  | 'settings.driveFailed'
  | `drive.problem.${TransferProblem | 'unknown'}`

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
  const problem = failure instanceof DriveApiError && PROBLEMS.get(failure.code)
  return problem || 'drive.problem.unknown'
}
