import { getDeviceInfo } from './telemetryDevice'
import { postTelemetryEvent } from './telemetryRequests'

/**
 * Counts a use of the application. `props` tell kinds and numbers, never what the user wrote or
 * named. Nobody waits for it, and it never fails.
 */
export function trackEvent(
  event: string,
  props?: Record<string, unknown>,
  keepalive = false,
): void {
  postTelemetryEvent({ event, props, appVersion: getDeviceInfo()?.appVersion }, keepalive)
}
