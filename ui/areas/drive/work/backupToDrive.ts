import { z } from 'zod'
import { flag, maybe, text, textOrNull } from '../../../../common/checks'
import {
  invokeDriveSourceKey,
  invokeDriveUploadFile,
  invokeFsStat,
  invokePing,
} from '../../../client/ipcClient'
import { describeError, logError, logInfo } from '../../../client/logging'
import { baseName } from '../../../kit/format'
import { getSessionToken, sessionEnded } from '../../../online/session'
import { DriveApiError, driveRequest } from './driveClient'

const uploadSession = z.object({
  alreadyUploaded: maybe(flag),
  driveFileId: textOrNull,
  sessionUri: maybe(text),
})

/**
 * Uploads a file unless the service knows that Drive has it already. It goes to the user who was
 * signed in at the start, whoever is at the end. Once they have signed out, no upload begins.
 */
export async function backupToDrive(
  filePath: string,
  source = 'desktop-export',
): Promise<{ skipped: boolean; driveFileId: string | null }> {
  const token = getSessionToken()
  const ended = sessionEnded()
  const post = <Answer>(
    step: string,
    form: z.ZodType<Answer>,
    body: object,
    signal?: AbortSignal,
  ) => driveRequest(`/server/drive/${step}`, form, { method: 'POST', body, token, signal })

  const fileName = baseName(filePath)
  const sourceKey = await invokeDriveSourceKey(filePath)
  const { size: sizeBytes } = await invokeFsStat(filePath)
  const file = { fileName, sizeBytes, sourceKey, source }

  const mimeType = driveMimeType(fileName)
  const session = await post('upload-session', uploadSession, { ...file, mimeType }, ended)
  if (session.alreadyUploaded) {
    logInfo(`[drive] ${fileName} already backed up`)
    return { skipped: true, driveFileId: session.driveFileId }
  }
  const { sessionUri } = session
  if (!sessionUri) throw new DriveApiError(502, 'NO_SESSION', 'Google không trả về phiên tải lên')

  const complete = (outcome: { driveFileId: string | null; error: string | null }) =>
    post('complete', z.unknown(), { ...file, ...outcome })
  const driveFileId = await uploadOnce(sessionUri, filePath).catch(async (failure) => {
    await invokePing() // one that ended with the host is only cut off, and its session stays open
    const error = describeError(failure).slice(0, 500)
    await complete({ driveFileId: null, error }).catch((unreported) =>
      logError(`[drive] could not record upload failure: ${describeError(unreported)}`),
    )
    throw failure
  })
  await complete({ driveFileId, error: null })
  logInfo(`[drive] backed up ${fileName}`)
  return { skipped: false, driveFileId }
}

/** What the host is sending, by the address of the session. */
const uploads = new Map<string, Promise<string>>()

/** A user who signs out and in again gets the same session, while its upload may still go on. */
function uploadOnce(sessionUri: string, filePath: string): Promise<string> {
  const upload =
    uploads.get(sessionUri) ??
    invokeDriveUploadFile(sessionUri, filePath).finally(() => uploads.delete(sessionUri))
  uploads.set(sessionUri, upload)
  return upload
}

const MIME_TYPES = {
  '.mp4': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

export function driveMimeType(fileName: string): string {
  const name = fileName.toLowerCase()
  const known = Object.entries(MIME_TYPES).find(([ending]) => name.endsWith(ending))
  return known?.[1] ?? 'application/octet-stream'
}
