import { readFile } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { dirname } from 'node:path'
import { text } from 'node:stream/consumers'
import { Effect } from 'effect'
import { askServer, type FileServer, leadsTo } from '../../lib/askServer'
import { enqueue } from '../../lib/atomicFile'
import { writeDownload } from '../../lib/download'
import { VoiceDownloadError, VoiceUploadError } from '../../lib/errors'
import { makeFolder, moveFile, removeIfPossible } from '../../lib/files'
import { atFile, whileAnswering } from '../../lib/whileAnswering'

const LONGEST_REASON = 200

/** Whether a link leads to where the online service has its voices. */
export const isAllowedPresignedUrl = leadsTo

interface Upload {
  url: string
  /** The link is for this type alone. */
  contentType?: string
  filePath: string
}

export const uploadToPresignedUrl = Effect.fnUntraced(function* (
  { url, contentType, filePath }: Upload,
  store: FileServer,
) {
  if (!isAllowedPresignedUrl(url, store)) {
    const message = 'Refusing upload to non-R2 presigned URL'
    return yield* new VoiceUploadError({ message })
  }
  const body = yield* atFile(filePath, () => readFile(filePath))
  const headers: Record<string, string> = contentType ? { 'Content-Type': contentType } : {}
  yield* Effect.promise(async (signal) => {
    const answer = await askServer(store, url, { method: 'PUT', headers, body, signal })
    const said = await text(answer)
    if (!isGood(answer)) throw new VoiceUploadError({ message: refusal('PUT', answer, said) })
  })
})

interface Download {
  url: string
  savePath: string
}

export const downloadToFile = Effect.fnUntraced(function* (
  { url, savePath }: Download,
  store: FileServer,
) {
  if (!isAllowedPresignedUrl(url, store)) {
    const message = 'Refusing download from non-R2 presigned URL'
    // The service of this computer has another port after each start.
    return yield* new VoiceDownloadError({ message, reason: 'linkEnded' })
  }
  const download = (signal: AbortSignal) =>
    enqueue(savePath, async () => {
      const answer = await askServer(store, url, { method: 'GET', headers: {}, signal })
      if (!isGood(answer)) throw refusedDownload(answer, await text(answer))
      await saveWhole(answer, savePath)
    })
  yield* whileAnswering(dirname(savePath), Effect.promise(download))
})

async function saveWhole(answer: IncomingMessage, savePath: string) {
  const partial = `${savePath}.part`
  const bytes = Number(answer.headers['content-length']) || undefined
  try {
    await makeFolder(dirname(savePath))
    await writeDownload(partial, answer, bytes, () => {})
    await moveFile(partial, savePath)
  } catch (error) {
    await removeIfPossible(partial)
    throw error
  }
}

const isGood = ({ statusCode = 0 }: IncomingMessage) => statusCode >= 200 && statusCode < 300

const refusal = (method: string, { statusCode, statusMessage }: IncomingMessage, said: string) =>
  `Presigned ${method} failed (${statusCode} ${statusMessage}): ${said.slice(0, LONGEST_REASON)}`

/** A link has ended as well when the store no longer has its file. */
function refusedDownload(answer: IncomingMessage, said: string) {
  const hasEnded = [403, 404].includes(answer.statusCode ?? 0) || said.includes('ExpiredRequest')
  return new VoiceDownloadError({
    message: refusal('GET', answer, said),
    reason: hasEnded ? 'linkEnded' : undefined,
  })
}
