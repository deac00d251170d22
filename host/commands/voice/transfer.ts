/*
 * Moves voice files between this computer and the file store over presigned links. Both directions
 * refuse a link that doesn't lead to the store, ask it through askServer, and take a status
 * outside 200 to 299 as a failure that quotes the start of the answer. An upload sends a file that
 * was read whole into memory. A download is streamed into a partial file, which gets its final
 * name once everything is written.
 */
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
  // The signal aborts when the effect is interrupted, and the request ends with it.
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
      // Only a refusal is read as text here. The body of a good answer has to stay unread, because
      // openVoice takes its first bytes from the same stream.
      if (!isGood(answer)) throw refusedDownload(answer, await text(answer))
      await saveWhole(answer, savePath)
    })
  yield* whileAnswering(dirname(savePath), Effect.promise(download))
})

async function saveWhole(answer: IncomingMessage, savePath: string) {
  // Beside its target, so that the last step is a move within one folder and savePath doesn't show
  // a half-written voice.
  const partial = `${savePath}.part`
  try {
    const { sound, bytes } = await openVoice(answer)
    await makeFolder(dirname(savePath))
    await writeDownload(partial, sound, bytes, () => {})
    await moveFile(partial, savePath)
  } catch (error) {
    // After a wrong header or a failed write, the rest of the body is still unread; without this
    // the connection would stay open for it.
    answer.destroy()
    await removeIfPossible(partial)
    throw error
  }
}

const HEADER_BYTES = 12

/** Two hours in the best quality take less. */
const LARGEST_VOICE_BYTES = 2 ** 30

/** Whoever answers in place of the store may send anything. A voice is a WAV file, which begins with its length. */
async function openVoice(answer: IncomingMessage) {
  const parts = answer[Symbol.asyncIterator]()
  let start = Buffer.alloc(0)
  // A piece of the stream may be shorter than the header. Pieces of 5 and 10 bytes make a start of
  // 15, and the 3 bytes beyond the header stay in it for whole() to pass on. An answer that ends
  // early leaves a short start, which fails the pattern below.
  while (start.length < HEADER_BYTES) {
    const { value, done } = await parts.next()
    if (done) break
    start = Buffer.concat([start, value])
  }
  // In latin1 each byte is one character, so the four dots stand for the four length bytes; the s
  // flag lets them match a line break too.
  const isVoice = /^RIFF.{4}WAVE/s.test(start.toString('latin1', 0, HEADER_BYTES))
  // The length in the header leaves out its own first 8 bytes: a file of 1044 bytes says 1036. An
  // answer that is no voice gets 0 and is refused below.
  const bytes = isVoice ? start.readUInt32LE(4) + 8 : 0
  if (bytes === 0 || bytes > LARGEST_VOICE_BYTES) {
    throw new VoiceDownloadError({ message: 'The store answers with something else than a voice' })
  }
  // Gives back the bytes that were taken for the header, then goes on with the same iterator,
  // since what was read can't be read from the answer again.
  async function* whole() {
    yield start
    yield* { [Symbol.asyncIterator]: () => parts }
  }
  return { sound: whole(), bytes }
}

/**
 * Redirects aren't followed, so a 302 counts as a failure as well, and so does a missing status.
 */
const isGood = ({ statusCode = 0 }: IncomingMessage) => statusCode >= 200 && statusCode < 300

const refusal = (method: string, { statusCode, statusMessage }: IncomingMessage, said: string) =>
  `Presigned ${method} failed (${statusCode} ${statusMessage}): ${said.slice(0, LONGEST_REASON)}`

/** A link has ended as well when the store no longer has its file. */
function refusedDownload(answer: IncomingMessage, said: string) {
  // A 400 whose text names ExpiredRequest counts as ended too, while a 500 without it leaves the
  // reason undefined.
  const hasEnded = [403, 404].includes(answer.statusCode ?? 0) || said.includes('ExpiredRequest')
  return new VoiceDownloadError({
    message: refusal('GET', answer, said),
    reason: hasEnded ? 'linkEnded' : undefined,
  })
}
