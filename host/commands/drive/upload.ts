import { open } from 'node:fs/promises'
import { dirname } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { Effect } from 'effect'
import { type FileServer, leadsTo } from '../../lib/askServer'
import { DriveUploadError } from '../../lib/errors'
import { whileAnswering } from '../../lib/whileAnswering'
import { type Answer, queryOffset, sendChunk, type UploadSession } from './uploadSession'

const CHUNK_BYTES = 8 * 2 ** 20

/** In a row, without anything new having arrived. */
const MOST_RETRIES = 5

const LONGEST_WAIT_MS = 32_000

interface Upload {
  /** It may have a part of the file already. */
  sessionUri: string
  filePath: string
  onProgress?: (uploaded: number, total: number) => void
}

/** Answers the id that the file has in Drive. */
export const uploadToDrive = (upload: Upload, google: FileServer) =>
  whileAnswering(
    dirname(upload.filePath),
    Effect.promise((signal) => sendFile(upload, google, signal)),
  )

const failure = (message: string) => new DriveUploadError({ message })

async function sendFile(
  { sessionUri, filePath, onProgress = () => {} }: Upload,
  google: FileServer,
  signal: AbortSignal,
) {
  if (!leadsTo(sessionUri, google)) {
    throw failure('Refusing upload to a non-Google session URI')
  }
  const file = await openFile(filePath)
  try {
    const { size } = file
    if (size === 0) throw failure(`Refusing to upload an empty file: ${filePath}`)
    return await sendChunks(file, { google, uri: sessionUri, size, signal }, onProgress)
  } finally {
    file.close()
  }
}

async function sendChunks(
  file: Awaited<ReturnType<typeof openFile>>,
  session: UploadSession,
  onProgress: NonNullable<Upload['onProgress']>,
) {
  const { size, signal } = session
  /** Null while only the session knows where to go on. */
  let offset: number | null = null
  let furthest = 0
  let retries = 0
  while (true) {
    // A session that has all, but hasn't called the file complete, is asked once more.
    const start: number | null = offset === size ? null : offset
    const answer: Answer =
      start === null
        ? await queryOffset(session)
        : await sendChunk(session, await file.readChunk(start), start)

    if ('fileId' in answer) {
      onProgress(size, size)
      if (answer.fileId !== null) return answer.fileId
      throw failure(
        start === null
          ? 'Upload session was already complete; no file id available'
          : 'Drive finished the upload without returning a file id',
      )
    }
    if ('offset' in answer && (offset === null || answer.offset > offset)) {
      if (offset !== null) onProgress(answer.offset, size)
      offset = answer.offset
      if (offset > furthest) {
        furthest = offset
        retries = 0
      }
      continue
    }

    if (retries === MOST_RETRIES) {
      throw 'trouble' in answer ? answer.trouble : failure('Drive takes no more of the file')
    }
    await sleep(backoffMs(retries), undefined, { signal })
    retries += 1
    offset = null
  }
}

const backoffMs = (attempt: number) =>
  Math.min(LONGEST_WAIT_MS, 2 ** attempt * 1000) + Math.floor(Math.random() * 1000)

/** A file that must stay as it is until all of it has been read. */
async function openFile(path: string) {
  const handle = await open(path)
  const { size, mtimeNs } = await handle.stat({ bigint: true })
  return {
    size: Number(size),
    async readChunk(offset: number) {
      const wanted = Math.min(CHUNK_BYTES, Number(size) - offset)
      const { bytesRead, buffer } = await handle.read(Buffer.allocUnsafe(wanted), 0, wanted, offset)
      if (bytesRead < wanted) {
        throw failure(`Read ${bytesRead} of ${wanted} bytes at offset ${offset} from ${path}`)
      }
      const now = await handle.stat({ bigint: true })
      if (now.size !== size || now.mtimeNs !== mtimeNs) {
        throw new DriveUploadError({
          message: `The file was changed during its upload: ${path}`,
          reason: 'changed',
        })
      }
      return buffer
    },
    /** Without waiting, for a drive that has gone never lets go of its files. */
    close: () => void handle.close().catch(() => {}),
  }
}
