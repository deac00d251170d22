import { createAtom } from '@xstate/store-react'
import { describeError, logError, logInfo, reportError } from '../app/client/logging'
import { remember } from '../kit/remember'
import { backupToDrive } from './backupToDrive'
import { DriveApiError } from './driveClient'
import {
  enqueueDriveUploads,
  getDriveUploadQueue,
  markDone,
  markFailed,
  markUploading,
  removeUpload,
} from './uploadQueue'

const SWITCH_KEY = 'quorvane:drive-auto-backup'
const LAST_ERROR_KEY = 'quorvane:drive-last-error'

/** Whether files are backed up by themselves. */
export const autoBackup = createAtom(localStorage.getItem(SWITCH_KEY) === 'true')

export const isDriveAutoBackupEnabled = () => autoBackup.get()

export function setDriveAutoBackup(enabled: boolean): void {
  remember(SWITCH_KEY, String(enabled))
  autoBackup.set(enabled)
}

/** The catalogue key of the latest failure, until a backup succeeds with none left in the queue. */
export const getDriveLastError = () => localStorage.getItem(LAST_ERROR_KEY)

export function setDriveLastError(key: string | null): void {
  if (key === null) localStorage.removeItem(LAST_ERROR_KEY)
  else localStorage.setItem(LAST_ERROR_KEY, key)
}

const ERROR_KEYS = new Map([
  ['STORAGE_FULL', 'settings.driveStorageFull'],
  ['REAUTH_REQUIRED', 'settings.driveReauth'],
  ['NOT_CONNECTED', 'settings.driveConnect'],
])

export const driveErrorKey = (failure: unknown): string =>
  (failure instanceof DriveApiError && ERROR_KEYS.get(failure.code)) || 'settings.driveFailed'

/** Backs up files that the application has just written, one after the other. Never rejects. */
export async function autoBackupFiles(paths: string[]): Promise<void> {
  if (!isDriveAutoBackupEnabled()) return
  enqueueDriveUploads(paths)
  for (const path of paths) await autoBackupFile(path)
}

/** Never rejects: a failed backup must not disturb the work that wrote the file. */
export async function autoBackupFile(path: string): Promise<void> {
  if (!isDriveAutoBackupEnabled()) return removeUpload(path)
  enqueueDriveUploads([path])
  markUploading(path)
  try {
    const { skipped } = await backupToDrive(path)
    markDone(path)
    if (!getDriveUploadQueue().some((row) => row.state === 'failed')) setDriveLastError(null)
    logInfo(`[drive] auto-backup ${skipped ? 'skipped (already up)' : 'done'}`)
  } catch (failure) {
    const key = driveErrorKey(failure)
    markFailed(path, key)
    logError(`[drive] auto-backup failed: ${describeError(failure)}`)
    reportError('drive_auto_backup_failed', failure, { error_key: key })
    setDriveLastError(key)
  }
}
