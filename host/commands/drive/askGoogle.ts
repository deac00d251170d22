import type { IncomingMessage } from 'node:http'
import { request } from 'node:https'
import { pipeline } from 'node:stream/promises'
import type { TransferProblem } from '../../../common/drive'
import { DriveUploadError } from '../../lib/errors'
import type { GoogleApi } from '../../onlineService'

const LONGEST_SILENCE_MS = 60_000

/** In small pieces the host can answer requests meanwhile, and a dead connection is noticed. */
const PIECE_BYTES = 256 * 1024

const LONGEST_REASON = 200

/** Whether an address leads to Google, and to nobody else. */
export function isAllowedSessionUri(address: string, { host }: GoogleApi) {
  const url = URL.canParse(address) ? new URL(address) : null
  return url?.protocol === 'https:' && url.host === new URL(`https://${host}`).host
}

interface Asked {
  method: 'GET' | 'PUT'
  headers: Record<string, string>
  body?: Uint8Array
  signal: AbortSignal
}

/** Answers once the headers have come, and fails only when none do. */
export function askGoogle(
  { certificate }: GoogleApi,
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
  const silence = { message: 'Google does not answer any more.', reason: 'offline' } as const
  asked.on('timeout', () => asked.destroy(new DriveUploadError(silence)))
  pipeline(piecesOf(body), asked).catch(() => {}) // the answer counts, which may come earlier
  return new Promise<IncomingMessage>((resolve, reject) => {
    asked.on('response', resolve).on('error', reject)
  })
}

function* piecesOf(bytes: Uint8Array = new Uint8Array()) {
  for (let start = 0; start < bytes.length; start += PIECE_BYTES) {
    yield bytes.subarray(start, start + PIECE_BYTES)
  }
}

/** What an answer says of a file that is to be downloaded. */
const DOWNLOAD_PROBLEMS: Record<number, TransferProblem | undefined> = {
  401: 'accessExpired',
  403: 'noAccess',
  404: 'notInDrive',
}

/** Google may repeat the request in what it says, so the request's secrets are taken out. */
export function refusal(
  work: 'upload' | 'download',
  status: number,
  said: string,
  secrets: string[],
) {
  const shown = secrets.reduce((shown, secret) => shown.replaceAll(secret, '…'), said)
  const message = `Drive ${work} failed (${status}): ${shown.slice(0, LONGEST_REASON)}`
  const reason = work === 'download' ? DOWNLOAD_PROBLEMS[status] : undefined
  return new DriveUploadError({ message, reason })
}
