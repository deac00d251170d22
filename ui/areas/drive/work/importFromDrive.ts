import { invokeDriveDownloadFile, onHostEvent } from '../../../client/ipcClient'
import { describeError, logError, logInfo } from '../../../client/logging'
import { getDriveAccessToken, resolvePickedDriveFiles } from './driveClient'
import { type DriveProblem, driveErrorKey } from './driveProblem'
import { pickDriveFiles } from './pickDriveFiles'

/** Sizes are in bytes. */
export type DriveImportProgress =
  | { kind: 'waiting' }
  | { kind: 'resolving' }
  | {
      kind: 'downloading'
      /** Counts from 1. */
      index: number
      total: number
      name: string
      received: number
      size: number | null
    }

/** A picked file that could not be downloaded. */
export interface MissingFile {
  /** Null for one that has gone since it was picked. */
  name: string | null
  problem: DriveProblem
}

/** Null when nothing is under way that the user would wait for. */
type Report = (progress: DriveImportProgress | null) => void

/**
 * Lets the user pick files of their Drive, and downloads them. Answers the local files in the order
 * of the pick, and those that could not be downloaded.
 */
export async function importFromDrive(
  report: Report,
  mimeTypes: string[],
): Promise<{ paths: string[]; failed: MissingFile[] }> {
  const paths: string[] = []
  const failed: MissingFile[] = []

  report({ kind: 'waiting' })
  const fileIds = await pickDriveFiles(mimeTypes, () => report(null))
  if (fileIds.length === 0) return { paths, failed }

  report({ kind: 'resolving' })
  const files = await resolvePickedDriveFiles(fileIds)
  files.sort((one, other) => fileIds.indexOf(one.id) - fileIds.indexOf(other.id))

  logInfo(`[drive] importing ${files.length} picked file(s)`)
  for (const [position, { id, name, size }] of files.entries()) {
    const known = Number(size) > 0 ? Number(size) : undefined
    const reportDownload = (received: number, total: number | null) =>
      report({
        kind: 'downloading',
        index: position + 1,
        total: files.length,
        name,
        received,
        size: total ?? known ?? null,
      })
    reportDownload(0, null)
    const unsubscribe = onHostEvent('drive:download-progress', ({ fileId, received, total }) => {
      if (fileId === id) reportDownload(received, total)
    })
    try {
      const accessToken = await getDriveAccessToken() // that of the last file may have expired
      paths.push(await invokeDriveDownloadFile(id, name, accessToken, known))
    } catch (failure) {
      logError(`[drive] download failed for ${name}: ${describeError(failure)}`)
      failed.push({ name, problem: driveErrorKey(failure) })
    } finally {
      unsubscribe()
    }
  }
  if (files.length < fileIds.length) {
    failed.push({ name: null, problem: 'drive.problem.notInDrive' })
  }
  return { paths, failed }
}
