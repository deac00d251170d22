import type { IncomingMessage } from 'node:http'
import { request } from 'node:https'
import { pipeline } from 'node:stream/promises'

/** A server that the application sends files to and fetches them from. */
export interface FileServer {
  /** With its port, if it isn't the usual one. With a dot before it, all hosts below the name are meant. */
  host: string
  /** The one to trust; without it, those that the system trusts. */
  certificate?: string
}

const LONGEST_SILENCE_MS = 60_000

/** In small pieces the host can answer requests meanwhile, and a dead connection is noticed. */
const PIECE_BYTES = 256 * 1024

/** Whether an address leads to this server, and to nobody else. */
export function leadsTo(address: string, { host }: FileServer) {
  const url = URL.canParse(address) ? new URL(address) : null
  if (url?.protocol !== 'https:') return false
  return host.startsWith('.')
    ? url.hostname.endsWith(host)
    : url.host === new URL(`https://${host}`).host
}

interface Asked {
  method: 'GET' | 'PUT'
  headers: Record<string, string>
  body?: Uint8Array
  signal: AbortSignal
}

/** Answers once the headers have come, and fails only when none do. */
export function askServer(
  { certificate }: FileServer,
  address: string,
  { method, headers, body, signal }: Asked,
) {
  const asked = request(address, {
    method,
    headers: { ...headers, ...(body && { 'Content-Length': body.length }) },
    ca: certificate,
    signal,
    timeout: LONGEST_SILENCE_MS,
  })
  const { host } = new URL(address)
  asked.on('timeout', () => asked.destroy(new Error(`ETIMEDOUT: ${host} does not answer any more`)))
  pipeline(piecesOf(body), asked).catch(() => {}) // the answer counts, which may come earlier
  return new Promise<IncomingMessage>((resolve, reject) => {
    asked
      // Where it breaks off before it is read, its reader learns of that.
      .on('response', (answer) => resolve(answer.on('error', () => {})))
      .on('error', reject)
  })
}

function* piecesOf(bytes: Uint8Array = new Uint8Array()) {
  for (let start = 0; start < bytes.length; start += PIECE_BYTES) {
    yield bytes.subarray(start, start + PIECE_BYTES)
  }
}
