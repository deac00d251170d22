import { isObject } from '../../common/configValues'
import type { TelemetryEvent, UsagePing } from '../../common/online'
import { invokeAnalyticsSetRemoteConfig } from '../app/client/ipcClient'
import { textOrNull } from './appConfig'
import { fetchService } from './serviceRequest'
import { getSessionToken } from './session'

/** Whether the ping arrived. */
export async function sendUsagePing(ping: UsagePing, keepalive: boolean): Promise<boolean> {
  if (!getSessionToken()) return false
  const request = { method: 'POST', body: ping, keepalive } as const
  return fetchService('/server/telemetry/ping', request).then(
    ({ ok }) => ok,
    () => false,
  )
}

/** Nobody waits for it, and it never fails. */
export function postTelemetryEvent(event: TelemetryEvent, keepalive: boolean): void {
  if (!getSessionToken()) return
  const request = { method: 'POST', body: event, keepalive } as const
  fetchService('/server/telemetry/event', request).catch(() => {})
}

/** Hands the host the settings with which it reports failures. Without an answer it keeps its own. */
export async function syncTelemetryConfig(): Promise<void> {
  if (!getSessionToken()) return
  try {
    const response = await fetchService('/server/telemetry/config')
    const config: unknown = response.ok && (await response.json())
    if (!isObject(config)) return
    await invokeAnalyticsSetRemoteConfig({
      posthogKey: textOrNull(config.posthogKey),
      posthogHost: textOrNull(config.posthogHost),
    })
  } catch {
    // The next start asks again.
  }
}
