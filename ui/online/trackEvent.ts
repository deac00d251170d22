import { API_BASE, authHeaders } from './service'
import { getSessionToken } from './session'

/** Counts a use of the application. Nobody waits for it, and it never fails. */
export function trackEvent(
  event: string,
  props?: Record<string, unknown>,
  /** Also arrives when the page goes away meanwhile. */
  keepalive = false,
): void {
  if (!getSessionToken()) return
  fetch(`${API_BASE}/server/telemetry/event`, {
    method: 'POST',
    headers: authHeaders(undefined, { 'Content-Type': 'application/json' }),
    body: JSON.stringify({ event, props }),
    keepalive,
  }).catch(() => {})
}
