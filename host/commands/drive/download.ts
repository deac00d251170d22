import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { Effect } from 'effect'
import { z } from 'zod'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { askServer, type FileServer } from '../../lib/askServer'
import { writeDownload } from '../../lib/download'
import { DriveUploadError, InvalidInputError } from '../../lib/errors'
import { exists, makeFolder, moveFile, replaceOpen, succeeds } from '../../lib/files'
import { clearLeftScratch, inScratchFolder } from '../../lib/scratch'
import { asTask } from '../../services/TaskState'
import { sanitizeFileName } from './fileNames'
import { refusal } from './refusal'

const PROGRESS_EVERY_BYTES = 2 ** 20

interface Download {
  fileId: string
  fileName: string
  accessToken: string
  /** How long the file is, where the picker knows it. */
  bytes?: number
  /** `total` is null when Google doesn't tell it. */
  onProgress?: (received: number, total: number | null) => void
}

/** Answers the path of the file, which stands there only once it is whole. */
export const downloadFromDrive = Effect.fnUntraced(function* (
  download: Download,
  google: FileServer,
  appDataDir: string,
) {
  const { fileId, fileName } = download
  // Any web page can open the link that brings the ids here, and they become a part of the path.
  if (!/^[\w-]{1,100}$/.test(fileId)) {
    return yield* new InvalidInputError({ message: `Not the id of a Drive file: ${fileId}` })
  }
  // Projects use the files where they lie, which may not be a place that the system clears up.
  const driveImportDir = join(appDataDir, 'quorvane-drive-import')
  yield* Effect.promise(async () => {
    await makeFolder(driveImportDir)
    await clearLeftScratch(driveImportDir)
  })
  const name = sanitizeFileName(fileName)
  // Projects of earlier versions know it by this name, and would take it for another clip elsewhere.
  const earlier = join(driveImportDir, `${fileId}-${name}`)
  const isKnown = yield* Effect.promise(() => exists(earlier))
  // Two files may have one name, which is that of all that is made of them.
  const path = isKnown ? earlier : join(driveImportDir, fileId, name)
  const receive = (folder: string) =>
    Effect.promise(async (signal) => {
      if (await isUnchanged(path, download, google, signal)) return
      const partial = join(folder, 'file')
      await receiveInto(partial, download, google, signal)
      await makeFolder(dirname(path))
      await moveFile(partial, path, replaceOpen)
    })
  // An update waits for tasks, and what it cut off here would have to be picked again.
  yield* asTask(`drive-${fileId}`, [path], () => inScratchFolder('drive', receive, driveImportDir))
  return path
})

const addressOf = (google: FileServer, fileId: string, query: string) =>
  `https://${google.host}/drive/v3/files/${fileId}?${query}&supportsAllDrives=true`

/** Whether the file has come before, and the Drive has no other by now. */
async function isUnchanged(
  path: string,
  { fileId, accessToken, bytes }: Download,
  google: FileServer,
  signal: AbortSignal,
) {
  const size = await stat(path).then(
    (found) => found.size,
    () => null,
  )
  if (size === null || (bytes !== undefined && size !== bytes)) return false
  const headers = { Authorization: `Bearer ${accessToken}` }
  const address = addressOf(google, fileId, 'fields=md5Checksum')
  const answer = parseJsonOrNull(
    await text(await askServer(google, address, { method: 'GET', headers, signal })),
  )
  const { data } = z.object({ md5Checksum: z.string() }).safeParse(answer)
  if (!data) return false // the download tells why, if anything is wrong
  const digest = createHash('md5')
  const isRead = await succeeds(pipeline(createReadStream(path), digest, { signal }))
  return isRead && digest.digest('hex') === data.md5Checksum
}

async function receiveInto(
  file: string,
  { fileId, accessToken, bytes, onProgress = () => {} }: Download,
  google: FileServer,
  signal: AbortSignal,
) {
  const address = addressOf(google, fileId, 'alt=media')
  const request = { Authorization: `Bearer ${accessToken}` }
  const response = await askServer(google, address, { method: 'GET', headers: request, signal })
  const { statusCode: status = 0, headers } = response
  if (status < 200 || status > 299) {
    throw refusal('download', status, await text(response), [accessToken])
  }
  const total = bytes ?? (Number(headers['content-length']) || null)
  let reported = 0
  const received = await writeDownload(file, response, bytes, (received) => {
    if (received - reported < PROGRESS_EVERY_BYTES) return
    reported = received
    onProgress(received, total)
  })
  if (received === 0) {
    throw new DriveUploadError({ message: 'Drive returned an empty response body' })
  }
  onProgress(received, total)
}
