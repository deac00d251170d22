import { z } from 'zod'
import { maybe, text } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { describeError, logError } from '../client/logging'
import { API_BASE, authHeaders } from './service'
import { sessionEnded } from './session'

/** Where the user waits for an answer, a service that accepts and then says nothing counts as down. */
export const LONGEST_WAIT_MS = 15_000

/** No answer of the service came: it is down, this computer offline, or somebody else answered. */
export class UnreachableError extends Error {
  override readonly name = 'UnreachableError'
}

/** What a refusal says; a report with `issues` is not for the user. */
const refusal = z
  .object({ code: maybe(text), message: maybe(text.min(1)), issues: z.never().optional() })
  .catch({})

/** The service answered that it doesn't do what was asked. */
export class RefusedError extends Error {
  override readonly name = 'RefusedError'
  readonly status: number
  readonly code: string | undefined
  /** What the service itself says to the user, if anything. */
  readonly told: string | undefined

  constructor(message: string, { status, body }: { status: number; body: string }) {
    super(message)
    this.status = status
    const { code, message: told } = refusal.parse(parseJsonOrNull(body))
    this.code = code
    this.told = told
  }
}

export interface ServiceRequest {
  method?: 'GET' | 'POST' | 'PATCH' | 'DELETE'
  /** Sent as JSON, unless it is a form. */
  body?: unknown
  headers?: Record<string, string>
  /** The request arrives although the page goes away meanwhile. */
  keepalive?: boolean
  /** In whose name; null in nobody's. Such a request goes on when the session ends. */
  token?: string | null
  signal?: AbortSignal
  cache?: RequestCache
}

const refusals = new EventTarget()

/** Calls back whenever the service refuses a user's session, until the returned function is called. */
export function onSessionRefused(listener: () => void): () => void {
  refusals.addEventListener('refused', listener)
  return () => refusals.removeEventListener('refused', listener)
}

/** Asks the online service, unless told otherwise for the signed-in user and until they sign out. */
export async function fetchService(
  path: string,
  { method = 'GET', body, headers: more, token, signal, ...options }: ServiceRequest = {},
) {
  const headers = { ...authHeaders(token), ...more }
  const isForm = body instanceof FormData
  if (body !== undefined && !isForm) headers['Content-Type'] = 'application/json'
  const ends = token === undefined ? [sessionEnded()] : []
  if (signal) ends.push(signal)
  const response = await fetch(API_BASE + path, {
    method,
    headers,
    body: isForm ? body : JSON.stringify(body),
    signal: AbortSignal.any(ends),
    ...options,
  })
  if (response.status === 401 && token !== null) refusals.dispatchEvent(new Event('refused'))
  return response
}

/** Every answer is read here, and fails when it isn't what its reader can use. */
export const answerOf = async <Answer>(
  response: Response,
  form: z.ZodType<Answer>,
): Promise<Answer> => form.parse(await response.json())

/**
 * A failure leaves a line in the log that begins with `logLabel`, and tells the user `failureText`. It is
 * an `UnreachableError` where no answer of the service came, else a `RefusedError`.
 */
export async function fetchServiceJson<Answer>(
  path: string,
  form: z.ZodType<Answer>,
  { logLabel, failureText, ...request }: ServiceRequest & { logLabel: string; failureText: string },
): Promise<Answer> {
  const response = await fetchService(path, request).catch((cause) => {
    logError(`${logLabel} fetch failed: ${describeError(cause)}`)
    throw new UnreachableError(failureText, { cause })
  })
  if (!response.ok) {
    const body = await response.text().catch(() => '')
    logError(`${logLabel} non-ok status=${response.status} body=${body}`)
    throw new RefusedError(failureText, { status: response.status, body })
  }
  return answerOf(response, form).catch((cause) => {
    logError(`${logLabel} answer unreadable: ${describeError(cause)}`)
    throw new UnreachableError(failureText, { cause })
  })
}
