import { createHash } from 'node:crypto'
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'
import { Effect } from 'effect'

/** `total` is null while unknown. */
type OnBytes = (received: number, total: number | null) => void

/**
 * Downloads a file and answers with its digest and its length. The failure's message is the reason
 * alone; what has come by then is for the caller to remove.
 */
export const download = (url: string, file: string, onBytes: OnBytes) =>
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
        return await fetchInto(file, url, onHeard, AbortSignal.any([cancelled, silent.signal]))
      } finally {
        clearTimeout(silence)
      }
    },
    catch: (cause) => new Error(reasonOf(cause), { cause }),
  })

const LONGEST_SILENCE_MS = 30_000

async function fetchInto(file: string, url: string, onBytes: OnBytes, signal: AbortSignal) {
  const hash = createHash('sha256')
  let bytes = 0
  let total: number | null = null

  async function* passOn(body: ReadableStream) {
    // An aborted `fetch` may leave its reader waiting for ever, and with it the file open.
    for await (const chunk of Readable.fromWeb(body, { signal })) {
      yield chunk // comes back when the chunk is written
      hash.update(chunk)
      bytes += chunk.length
      onBytes(bytes, total)
    }
  }

  await mkdir(dirname(file), { recursive: true })
  // Of a compressed answer, the length would be that of what travels.
  const response = await fetch(url, { signal, headers: { 'Accept-Encoding': 'identity' } })
  const { ok, body, status, statusText } = response
  if (!ok || !body) throw new Error(`${status} ${statusText}`)
  total = Number(response.headers.get('Content-Length')) || null
  await writeFile(file, passOn(body as ReadableStream), { flush: true })
  if (total === null) onBytes(bytes, bytes)
  return { sha256: hash.digest('hex'), bytes }
}

/** `fetch` itself only says that it failed, and keeps the reason in the cause. */
function reasonOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  if (error.cause) return reasonOf(error.cause)
  // A connection tried on several addresses has its reason in the code alone.
  return error.message || ('code' in error ? String(error.code) : error.name)
}
