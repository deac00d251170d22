import { text } from 'node:stream/consumers'
import { z } from 'zod'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { askServer, type FileServer } from '../../lib/askServer'
import { refusal } from './refusal'

/** A resumable upload, which knows how far it is. */
export interface UploadSession {
  google: FileServer
  uri: string
  /** Of the whole file, in bytes. */
  size: number
  signal: AbortSignal
}

export type Answer =
  /** How many bytes the session has. */
  | { offset: number }
  /** It has all; the id is null when Google doesn't tell it. */
  | { fileId: string | null }
  /** The same request may succeed later. */
  | { trouble: unknown }

export const queryOffset = (session: UploadSession) => put(session, `*/${session.size}`, 0)

export function sendChunk(session: UploadSession, chunk: Uint8Array, offset: number) {
  const end = offset + chunk.length
  return put(session, `${offset}-${end - 1}/${session.size}`, end, chunk)
}

const uploadedFile = z.object({ id: z.string() })

async function put(
  { google, uri, signal }: UploadSession,
  range: string,
  /** What the session has if it doesn't say so. */
  usualOffset: number,
  body?: Uint8Array,
): Promise<Answer> {
  const headers = { 'Content-Range': `bytes ${range}` }
  const answer = await askServer(google, uri, { method: 'PUT', headers, body, signal })
    .then(async (response) => ({ response, said: await text(response) }))
    .catch((trouble: unknown) => ({ trouble }))
  if ('trouble' in answer) return answer

  const { response, said } = answer
  const { statusCode: status = 0 } = response
  if (status === 200 || status === 201) {
    const file = uploadedFile.safeParse(parseJsonOrNull(said))
    return { fileId: file.data?.id ?? null }
  }
  if (status === 308) {
    const [, last] = /-(\d+)$/.exec(response.headers.range ?? '') ?? []
    return { offset: last ? Number(last) + 1 : usualOffset }
  }
  const refused = refusal('upload', status, said, [...new URL(uri).searchParams.values()])
  if (isRetryable(status)) return { trouble: refused }
  throw refused
}

const isRetryable = (status: number) =>
  status === 408 || status === 429 || (status >= 500 && status < 600)
