import { DriveApiError } from './driveClient'

/** The catalogue's text for why Drive didn't do what it should. */
export type DriveProblem =
  | 'settings.driveStorageFull'
  | 'settings.driveReauth'
  | 'settings.driveConnect'
  | 'settings.driveDenied'
  | 'settings.driveImportFailed'
  | 'settings.driveFailed'

const PROBLEMS = new Map<string, DriveProblem>([
  ['STORAGE_FULL', 'settings.driveStorageFull'],
  ['REAUTH_REQUIRED', 'settings.driveReauth'],
  ['NOT_CONNECTED', 'settings.driveConnect'],
])

export const driveErrorKey = (failure: unknown): DriveProblem =>
  (failure instanceof DriveApiError && PROBLEMS.get(failure.code)) || 'settings.driveFailed'
