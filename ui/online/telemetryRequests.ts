import { z } from 'zod'
import { textOrNull } from '../../common/checks'
import type { TelemetryEvent, UsagePing } from '../../common/online'
import { invokeAnalyticsSetRemoteConfig } from '../client/ipcClient'
import { answerOf, fetchService, LONGEST_WAIT_MS } from './serviceRequest'
import { getSessionToken } from './session'

const underWay = new Set<Promise<boolean>>()

/** Resolves when all that was sent has arrived or failed. */
export const telemetrySent = () => Promise.all(underWay)

/** Whether the ping arrived. */
export const sendUsagePing = (ping: UsagePing, keepalive: boolean): Promise<boolean> =>
  post('/server/telemetry/ping', ping, keepalive)

/** Nobody waits for it, and it never fails. */
export function postTelemetryEvent(event: TelemetryEvent, keepalive: boolean): void {
  void post('/server/telemetry/event', event, keepalive)
}

async function post(path: string, body: UsagePing | TelemetryEvent, keepalive: boolean) {
  const token = getSessionToken()
  if (!token) return false
  // A browser has few connections to one service, and others need them.
  const signal = AbortSignal.timeout(LONGEST_WAIT_MS)
  const request = { method: 'POST', body, keepalive, signal, token } as const
  const sent = fetchService(path, request).then(
    ({ ok }) => ok,
    () => false,
  )
  underWay.add(sent)
  return sent.finally(() => underWay.delete(sent))
}

const remoteConfig = z.object({ posthogKey: textOrNull, posthogHost: textOrNull })

/** Hands the host the settings with which it reports failures. Without an answer it keeps its own. */
export async function syncTelemetryConfig(): Promise<void> {
  if (!getSessionToken()) return
  try {
    const response = await fetchService('/server/telemetry/config')
    if (response.ok) await invokeAnalyticsSetRemoteConfig(await answerOf(response, remoteConfig))
  } catch {
    // The next start asks again.
  }
}
