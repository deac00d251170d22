/*
 * Backs up one file in three steps: describe it to the service and get an upload session, let the
 * host send the file to the session's address, then record the outcome with the service. Failures
 * are thrown to the caller, which has to deal with the queue and the messages.
 */
import { invokeDriveSourceKey, invokeDriveUploadFile, invokeFsStat } from '../app/client/ipcClient'
import { describeError, logError, logInfo } from '../app/client/logging'
import { baseName } from '../kit/format'
import { DriveApiError, driveRequest } from './driveClient'

interface DriveUploadSession {
  alreadyUploaded?: boolean
  driveFileId?: string | null
  sessionUri?: string
}

/** Uploads a file unless the service knows that Drive has it already. */
export async function backupToDrive(
  filePath: string,
  source = 'desktop-export',
): Promise<{ skipped: boolean; driveFileId: string | null }> {
  const fileName = baseName(filePath)
  const sourceKey = await invokeDriveSourceKey(filePath)
  const { size: sizeBytes } = await invokeFsStat(filePath)
  // The same four fields go into both the session request and the completion request.
  const file = { fileName, sizeBytes, sourceKey, source }

  const session = await driveRequest<DriveUploadSession>('/server/drive/upload-session', {
    method: 'POST',
    body: { ...file, mimeType: driveMimeType(fileName) },
  })
  // Nothing is uploaded here, so no outcome is recorded either.
  if (session.alreadyUploaded) {
    logInfo(`[drive] ${fileName} already backed up`)
    return { skipped: true, driveFileId: session.driveFileId ?? null }
  }
  const { sessionUri } = session
  if (!sessionUri) throw new DriveApiError(502, 'NO_SESSION', 'Google không trả về phiên tải lên')

  const complete = (outcome: { driveFileId: string | null; error: string | null }) =>
    driveRequest('/server/drive/complete', { method: 'POST', body: { ...file, ...outcome } })

  const upload = invokeDriveUploadFile(sessionUri, filePath)
  // This handler covers the upload alone. If recording the failure fails too, that is only logged,
  // so that the caller still gets the upload's own error.
  const driveFileId = await upload.catch(async (failure) => {
    const error = describeError(failure).slice(0, 500)
    await complete({ driveFileId: null, error }).catch((unreported) =>
      logError(`[drive] could not record upload failure: ${describeError(unreported)}`),
    )
    throw failure
  })
  // A rejection here reaches the caller without being recorded as a failed upload.
  await complete({ driveFileId, error: null })
  logInfo(`[drive] backed up ${fileName}`)
  return { skipped: false, driveFileId }
}

const MIME_TYPES = {
  '.mp4': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

export function driveMimeType(fileName: string): string {
  // "Clip.MP4" becomes "clip.mp4" and matches ".mp4".
  const name = fileName.toLowerCase()
  const known = Object.entries(MIME_TYPES).find(([ending]) => name.endsWith(ending))
  return known?.[1] ?? 'application/octet-stream'
}
