import { describeError, logError } from '../app/client/logging'
import { API_BASE, authHeaders } from './service'

export interface ServiceRequest {
  method?: 'GET' | 'POST' | 'PATCH' | 'DELETE'
  /** Sent as JSON. */
  body?: unknown
  /** The request arrives although the page goes away meanwhile. */
  keepalive?: boolean
}

/** Asks the online service in the signed-in user's name. */
export function fetchService(
  path: string,
  { method = 'GET', body, keepalive }: ServiceRequest = {},
) {
  const headers = authHeaders()
  if (body !== undefined) headers['Content-Type'] = 'application/json'
  return fetch(API_BASE + path, { method, headers, body: JSON.stringify(body), keepalive })
}

/** A failure leaves a line in the log that begins with `logLabel`, and tells the user `failureText`. */
export async function fetchServiceJson<Answer>(
  path: string,
  { logLabel, failureText, ...request }: ServiceRequest & { logLabel: string; failureText: string },
): Promise<Answer> {
  const response = await fetchService(path, request).catch((cause) => {
    logError(`${logLabel} fetch failed: ${describeError(cause)}`)
    throw new Error(failureText, { cause })
  })
  if (!response.ok) {
    const body = await response.text().catch(() => '')
    logError(`${logLabel} non-ok status=${response.status} body=${body}`)
    throw new Error(failureText)
  }
  return response.json()
}
