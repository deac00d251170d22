import { textOr } from '../../../common/configValues'
import { type PushPayload, pushConfig } from '../../../common/notifications'
import { invokePushStart, invokePushStop } from '../../client/ipcClient'
import { describeError, logError, logInfo } from '../../client/logging'
import { pause } from '../../online/pause'
import { fetchService, LONGEST_WAIT_MS } from '../../online/serviceRequest'
import { sessionEnded } from '../../online/session'
import { notificationsRequest } from './notifications'

/** Before each attempt to register. */
const WAITS_MS = [0, 5000, 20_000, 60_000]

/** What the service has accepted for the signed-in user. */
let registeredPushToken: string | null = null

/** Once the user has signed out, nothing more is tried, for the next one registers anew. */
export async function registerPushWithRetry(): Promise<void> {
  const ended = sessionEnded()
  for (const waitMs of WAITS_MS) {
    await pause(waitMs, ended).catch(() => {})
    if (ended.aborted || (await registerPush())) return
  }
}

/** Lets the service's messages reach this computer. False when another attempt makes sense. */
export async function registerPush(): Promise<boolean> {
  const ended = sessionEnded()
  const config = await fetchPushConfig()
  if (!config) {
    logInfo('[notifications] push not configured - inbox only')
    return true
  }
  if (ended.aborted) return false
  const token = await invokePushStart(config).catch((error) => {
    logError(`[notifications] push start failed: ${describeError(error)}`)
  })
  if (!token || ended.aborted) return false

  const request = { method: 'POST', body: { token, platform: 'desktop' } } as const
  const response = await fetchService('/server/push/token', request).catch(() => null)
  if (!response?.ok) {
    const status = response?.status ?? 'network'
    logError(`[notifications] push token register failed status=${status}`)
    return false
  }
  registeredPushToken = token
  return true
}

/** Takes this computer's registration back in the name of a session that ends. Never rejects. */
export async function unregisterPush(sessionToken: string | null): Promise<void> {
  const token = registeredPushToken
  registeredPushToken = null
  try {
    // First of all, or it could stop the receiver of whoever signs in next.
    await invokePushStop()
  } catch {
    // The host has gone, and the receiver with it.
  }
  if (!token || !sessionToken) return
  const signal = AbortSignal.timeout(LONGEST_WAIT_MS)
  const request = { method: 'DELETE', body: { token }, token: sessionToken, signal } as const
  await fetchService('/server/push/token', { ...request, keepalive: true }).catch(() => {})
}

/** Null unless the service has configured all of it. */
const fetchPushConfig = () =>
  notificationsRequest(
    '/server/notifications/push-config',
    pushConfig.nullable().catch(null),
  ).catch(() => null)

/** What opens a notification; a message is not known to have the right form. */
export function parsePushPayload(payload: unknown): Pick<PushPayload, 'notificationId' | 'link'> {
  const { notificationId, link } = Object(payload)
  return { notificationId: textOr(notificationId, null), link: textOr(link, null) }
}
