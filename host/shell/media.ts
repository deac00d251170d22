import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { Effect } from 'effect'
import { AUDIO_TYPES, VIDEO_TYPES } from '../../common/media'
import { log } from '../lib/log'
import { atFile } from '../lib/whileAnswering'

const TYPES: Record<string, string> = {
  ...VIDEO_TYPES,
  ...AUDIO_TYPES,
  '.svg': 'image/svg+xml', // browsers know other pictures by their content
}

const mediaMimeType = (path: string) =>
  TYPES[extname(path).toLowerCase()] ?? 'application/octet-stream'

/** The file that the path of a media address names: `/C:/clips` is `C:/clips`, `/\\nas` is `\\nas`. */
const mediaFilePath = (urlPath: string) =>
  decodeURIComponent(urlPath).replace(/^\/(?=[a-z]:|\\\\)/i, '')

interface ByteRange {
  start: number
  end: number
  /** False when the whole file was asked for. */
  partial: boolean
}

/** The bytes to send, both ends included; null when the range lies outside the file. */
function byteRange(header: string | undefined, size: number): ByteRange | null {
  const match = /bytes=(\d+)-(\d*)/.exec(header ?? '')
  const start = match ? Number(match[1]) : 0
  const end = match?.[2] ? Math.min(Number(match[2]), size - 1) : size - 1
  return start >= size || start > end ? null : { start, end, partial: match !== null }
}

/** Streams a local file to the page, so that video and audio elements can seek in it. */
export async function serveMedia(
  urlPath: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  let filePath = ''
  try {
    filePath = mediaFilePath(urlPath)
    const found = await Effect.runPromise(atFile(filePath, () => stat(filePath)))
    if (!found.isFile()) throw new Error('Not a file')
    const { size } = found
    const range = byteRange(request.headers.range, size)
    if (!range) {
      response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
      return
    }
    const { start, end, partial } = range
    const file = createReadStream(filePath, { start, end })
    await new Promise((resolve, reject) => file.once('open', resolve).once('error', reject))
    response.writeHead(partial ? 206 : 200, {
      'Content-Type': mediaMimeType(filePath),
      'Content-Length': end - start + 1,
      'Accept-Ranges': 'bytes',
      // A drawing may have scripts, which would run where the user opens it in a window of its own.
      'Content-Security-Policy': 'sandbox',
      'Access-Control-Allow-Origin': '*',
      ...(partial && { 'Content-Range': `bytes ${start}-${end}/${size}` }),
    })
    // The page drops a request as soon as it has seen enough, so an early end is no failure.
    await pipeline(file, response).catch(() => response.destroy())
  } catch (error) {
    log.warn('[media] serve failed', { filePath, error })
    response.writeHead(404).end()
  }
}
