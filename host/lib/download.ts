import { createHash } from 'node:crypto'
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'
import { Effect } from 'effect'

/** `total` is null while unknown. */
export type OnBytes = (received: number, total: number | null) => void

interface Source {
  url: string
  /** The length that the file must have, where it is known before. */
  bytes?: number
  /** The largest that it may have where its length isn't known. What its server says may be wrong. */
  mostBytes?: number
}

/**
 * Downloads a file and answers with its digest and its length. The failure's message is the reason
 * alone; what has come by then is for the caller to remove.
 */
export const download = (source: Source, file: string, onBytes: OnBytes) =>
  Effect.tryPromise({
    try: async (cancelled) => {
      // A server or a network may fall silent and yet keep the connection.
      const silent = new AbortController()
      const giveUp = () => silent.abort(new Error('no answer any more'))
      const silence = setTimeout(giveUp, LONGEST_SILENCE_MS)
      const onHeard: OnBytes = (received, total) => {
        silence.refresh()
        onBytes(received, total)
      }
      try {
        return await fetchInto(file, source, onHeard, AbortSignal.any([cancelled, silent.signal]))
      } finally {
        clearTimeout(silence)
      }
    },
    catch: (cause) => new Error(reasonOf(cause), { cause }),
  })

const LONGEST_SILENCE_MS = 30_000

async function fetchInto(
  file: string,
  { url, bytes, mostBytes }: Source,
  onBytes: OnBytes,
  signal: AbortSignal,
) {
  const hash = createHash('sha256')
  async function* hashed(body: ReadableStream) {
    // An aborted `fetch` may leave its reader waiting for ever, and with it the file open.
    for await (const chunk of Readable.fromWeb(body, { signal })) {
      hash.update(chunk)
      yield chunk
    }
  }

  await mkdir(dirname(file), { recursive: true })
  // Of a compressed answer, the length would be that of what travels.
  const response = await fetch(url, { signal, headers: { 'Accept-Encoding': 'identity' } })
  const { ok, body, status, statusText } = response
  if (!ok || !body) {
    throw new RefusedError(`${status} ${statusText}`, await beginningOf(body as ReadableStream))
  }
  const total = bytes ?? (Number(response.headers.get('Content-Length')) || null)
  const received = await writeDownload(
    file,
    hashed(body as ReadableStream),
    bytes,
    (received) => onBytes(received, total),
    mostBytes,
  )
  if (total === null) onBytes(received, received)
  return { sha256: hash.digest('hex'), bytes: received }
}

async function beginningOf(body: ReadableStream | null) {
  for await (const chunk of body ?? []) return Buffer.from(chunk).toString().slice(0, 200)
  return ''
}

/**
 * Writes a file as it comes, and answers its length. Where that is known before, the file must have it:
 * one without an end would fill the disk, and one that ends early would count as whole.
 */
export async function writeDownload(
  file: string,
  body: AsyncIterable<Uint8Array>,
  bytes: number | undefined,
  onReceived: (received: number) => void,
  mostBytes = bytes,
) {
  let received = 0
  async function* counted() {
    for await (const chunk of body) {
      received += chunk.length
      if (mostBytes !== undefined && received > mostBytes) {
        throw new WrongLengthError(`more than its ${mostBytes} bytes came`)
      }
      yield chunk // comes back when the chunk is written
      onReceived(received)
    }
  }
  await writeFile(file, counted(), { flush: true })
  if (bytes !== undefined && received < bytes) {
    throw new WrongLengthError(`only ${received} of its ${bytes} bytes came`)
  }
  return received
}

/** The server gives the file to nobody, or no longer. */
export class RefusedError extends Error {
  /** The beginning of what it says about that. */
  readonly said: string

  constructor(status: string, said: string) {
    super(status)
    this.said = said
  }
}

/** More or less came than the file has. */
export class WrongLengthError extends Error {}

/** `fetch` itself only says that it failed, and keeps the reason in the cause. */
function reasonOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  if (error.cause) return reasonOf(error.cause)
  // A connection tried on several addresses has its reason in the code alone.
  return error.message || ('code' in error ? String(error.code) : error.name)
}
