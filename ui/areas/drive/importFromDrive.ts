import { invokeDriveDownloadFile, onHostEvent } from '../../client/ipcClient'
import { describeError, logError, logInfo } from '../../client/logging'
import { getDriveAccessToken, resolvePickedDriveFiles } from './driveClient'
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

/** Null when nothing is under way that the user would wait for. */
type Report = (progress: DriveImportProgress | null) => void

/**
 * Lets the user pick files of their Drive, and downloads them. Answers the local files in the order
 * of the pick, and the names of those that could not be downloaded.
 */
export async function importFromDrive(
  report: Report,
  mimeTypes: string[],
): Promise<{ paths: string[]; failed: string[] }> {
  const paths: string[] = []
  const failed: string[] = []

  report({ kind: 'waiting' })
  const fileIds = await pickDriveFiles(mimeTypes, () => report(null))
  if (fileIds.length === 0) return { paths, failed }

  report({ kind: 'resolving' })
  const files = await resolvePickedDriveFiles(fileIds)
  files.sort((one, other) => fileIds.indexOf(one.id) - fileIds.indexOf(other.id))

  logInfo(`[drive] importing ${files.length} picked file(s)`)
  for (const [position, { id, name, size }] of files.entries()) {
    const known = Number(size) > 0 ? Number(size) : null
    const reportDownload = (received: number, total: number | null) =>
      report({
        kind: 'downloading',
        index: position + 1,
        total: files.length,
        name,
        received,
        size: total ?? known,
      })
    reportDownload(0, null)
    const unsubscribe = onHostEvent('drive:download-progress', ({ fileId, received, total }) => {
      if (fileId === id) reportDownload(received, total)
    })
    try {
      const accessToken = await getDriveAccessToken() // that of the last file may have expired
      paths.push(await invokeDriveDownloadFile(id, name, accessToken))
    } catch (failure) {
      logError(`[drive] download failed for ${name}: ${describeError(failure)}`)
      failed.push(name)
    } finally {
      unsubscribe()
    }
  }
  return { paths, failed }
}
