import { fetchService } from './serviceRequest'
import { getSessionToken } from './session'

/** Counts a use of the application. Nobody waits for it, and it never fails. */
export function trackEvent(
  event: string,
  props?: Record<string, unknown>,
  keepalive?: boolean,
): void {
  if (!getSessionToken()) return
  const request = { method: 'POST', body: { event, props }, keepalive } as const
  fetchService('/server/telemetry/event', request).catch(() => {})
}
