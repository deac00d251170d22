import { createAtom } from '@xstate/store-react'
import { z } from 'zod'
import { textOrNull } from '../../../../common/checks'
import { isWithin } from '../../../../common/projects'
import { invokeFsExists, invokeListProjects, invokePing } from '../../../client/ipcClient'
import { describeError, logError, logInfo, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { createMemoCache } from '../../../kit/memoCache'
import { recall, remember } from '../../../kit/remember'
import { signedInId } from '../../../online/account'
import { sessionEnded } from '../../../online/session'
import { backupToDrive } from './backupToDrive'
import { getDriveStatus } from './driveClient'
import { type DriveProblem, driveErrorKey } from './driveProblem'
import {
  clearFailed,
  enqueueDriveUploads,
  getDriveUploadQueue,
  isFailed,
  markDone,
  markFailed,
  markUploading,
  removeUpload,
} from './uploadQueue'

const SWITCH_KEY = 'quorvane:drive-auto-backup'
const SWITCHED = 'quorvane:drive-auto-backup-changed'
const LAST_ERROR_KEY = 'quorvane:drive-last-error'
/** The name of each user's list of what is still to be backed up. */
export const UNFINISHED_LIST = 'drive-unfinished'

/** What one user has switched on, or what went wrong for them, is no other's. */
const own = (key: string) => `${key}:${signedInId() ?? ''}`

const switches = createMemoCache((key: string) => createAtom(recall(key, textOrNull)))

/** Whether the user's files are backed up by themselves, as "true" or "false"; null until they say so. */
export const autoBackup = () => switches.read(own(SWITCH_KEY))

export const isDriveAutoBackupEnabled = () => autoBackup().get() === 'true'

/** Whether the user has ever said if they want backups. */
export const isDriveAutoBackupChosen = () => autoBackup().get() !== null || isSwitchInherited()

/** Clears the last error too: whoever sets the switch has seen it. */
export function setDriveAutoBackup(enabled: boolean): void {
  remember(own(SWITCH_KEY), String(enabled))
  autoBackup().set(String(enabled))
  if (!enabled) clearFailed()
  setDriveLastError(null)
  dispatchEvent(new Event(SWITCHED))
}

/**
 * Earlier versions had one switch for all users of the computer. It may be that of whoever has a list of
 * backups from then, and of the first who signs in, until `takeOverSwitch` has found out.
 */
export function isSwitchInherited(): boolean {
  if (autoBackup().get() !== null || recall(SWITCH_KEY, textOrNull) === null) return false
  const isFirst = !Object.keys(localStorage).some((key) => key.startsWith(`${SWITCH_KEY}:`))
  return isFirst || recall(own(`quorvane:${UNFINISHED_LIST}`), textOrNull) !== null
}

/** Who has no Drive never switched the backup on. Never rejects: without an answer, ask again later. */
export async function takeOverSwitch(): Promise<void> {
  const ended = sessionEnded()
  const drive = await getDriveStatus().catch(() => null)
  if (!drive || ended.aborted || !isSwitchInherited()) return
  setDriveAutoBackup(drive.connected && recall(SWITCH_KEY, textOrNull) === 'true')
}

/** Calls back whenever the switch is set, also to what it was. */
export function subscribeDriveAutoBackup(listener: () => void): () => void {
  addEventListener(SWITCHED, listener)
  return () => removeEventListener(SWITCHED, listener)
}

const isProblem = (key: unknown) => typeof key === 'string' && i18n.exists(key)
const storedProblem = z.custom<DriveProblem>(isProblem).nullable().catch(null)
const lastErrors = createMemoCache((key: string) => createAtom(recall(key, storedProblem)))

/** Of the latest backup that failed, until one succeeds with no failed file left in the queue. */
export const driveLastError = () => lastErrors.read(own(LAST_ERROR_KEY))

export const getDriveLastError = () => driveLastError().get()

export function setDriveLastError(key: DriveProblem | null): void {
  if (key === null) localStorage.removeItem(own(LAST_ERROR_KEY))
  else remember(own(LAST_ERROR_KEY), key)
  driveLastError().set(key)
}

/** When all files of a session so far have had their turn. */
const turns = new WeakMap<AbortSignal, Promise<void>>()

/** Backs up files that the application has just written, behind all that wait already. Never rejects. */
export async function autoBackupFiles(paths: string[]): Promise<void> {
  if (!isDriveAutoBackupEnabled()) return
  const current = getDriveUploadQueue().find(({ state }) => state === 'uploading')?.path
  // It may have been made anew since its upload began. If not, the service knows it by then.
  const replaced = paths.filter((path) => path === current)
  const added = [...enqueueDriveUploads(paths), ...replaced]
  const ended = sessionEnded()
  const before = turns.get(ended)
  const turn = async () => {
    await before
    for (const path of added) {
      // The others wait until this user is back: they must not go to anybody else's Drive.
      if (ended.aborted) return
      await autoBackupFile(path)
    }
  }
  const own = turn()
  turns.set(ended, own)
  await own
}

export const retryFailedBackups = () =>
  autoBackupFiles(
    getDriveUploadQueue()
      .filter(isFailed)
      .map(({ path }) => path),
  )

/** Never rejects: a failed backup must not disturb the work that wrote the file. */
export async function autoBackupFile(path: string): Promise<void> {
  if (!isDriveAutoBackupEnabled()) return removeUpload(path)
  enqueueDriveUploads([path])
  markUploading(path)
  const ended = sessionEnded()
  try {
    const { skipped } = await backupToDrive(path)
    if (ended.aborted) return // the queue is somebody else's by now
    markDone(path)
    if (!getDriveUploadQueue().some(isFailed)) setDriveLastError(null)
    logInfo(`[drive] auto-backup ${skipped ? 'skipped (already up)' : 'done'}`)
  } catch (failure) {
    const isHostThere = await invokePing().then(
      () => true,
      () => false,
    )
    const place = await placeOf(path)
    // Cut off, and not failed: it goes on after the next start or sign-in.
    if (!isHostThere || ended.aborted) return
    if (!isDriveAutoBackupEnabled() || place === 'deleted') return removeUpload(path)

    const key = place === 'projectGone' ? 'drive.problem.projectGone' : driveErrorKey(failure)
    markFailed(path, key)
    logError(`[drive] auto-backup failed: ${describeError(failure)}`)
    reportError('drive_auto_backup_failed', failure, { error_key: key })
    setDriveLastError(key)
  }
}

/**
 * The user may have deleted a video, or its project, while it was waiting. When only the folder of its
 * project is gone, that was moved or its drive is unplugged, and the video is still to be backed up.
 */
async function placeOf(path: string): Promise<'there' | 'deleted' | 'projectGone'> {
  try {
    if (await invokeFsExists(path)) return 'there'
    const projectDirs = (await invokeListProjects()).flatMap(({ dir }) => dir ?? [])
    const projectDir = projectDirs.find((dir) => isWithin(dir, path))
    return !projectDir || (await invokeFsExists(projectDir)) ? 'deleted' : 'projectGone'
  } catch {
    return 'there'
  }
}
