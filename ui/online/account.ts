import { z } from 'zod'
import { onlineUser } from '../../common/online'
import { describeError, logError, logInfo } from '../client/logging'
import { answerOf, fetchService, LONGEST_WAIT_MS, UnreachableError } from './serviceRequest'
import { clearSessionToken, getSessionToken } from './session'

export interface SessionUser {
  id: string
  name: string
  email: string
  /** Address of the user's picture. */
  image: string | null
  /** Milliseconds since the epoch; null when the service gives no valid time. */
  createdAt: number | null
}

let lastUserId: string | undefined

/** Of the user who was last found to be signed in. */
export const signedInId = (): string | undefined => lastUserId

/** Who is signed in. Rejects when nobody is, and signs out whom the service no longer knows. */
export async function checkSession(): Promise<SessionUser> {
  if (!getSessionToken()) {
    logInfo('[auth] checkSession: no stored token')
    throw new Error('No session token')
  }
  logInfo('[auth] checkSession: fetching session')
  const unanswered = (cause: unknown) => {
    const reason = describeError(cause)
    logError(`[auth] checkSession fetch failed: ${reason}`)
    throw new UnreachableError(`Failed to reach get-session endpoint: ${reason}`, { cause })
  }
  const signal = AbortSignal.timeout(LONGEST_WAIT_MS)
  const response = await fetchService('/server/auth/get-session', { signal }).catch(unanswered)
  if (!response.ok) {
    logError(`[auth] checkSession non-ok status=${response.status}`)
    if (response.status >= 500) {
      throw new UnreachableError(`The service failed (status ${response.status})`)
    }
    clearSessionToken()
    throw new Error(`Invalid session (status ${response.status})`)
  }
  const { user } = await answerOf(response, z.object({ user: onlineUser.nullish() })).catch(
    unanswered,
  )
  if (!user) {
    logError('[auth] checkSession: response had no user')
    clearSessionToken()
    throw new Error('No user')
  }
  logInfo(`[auth] checkSession: ok user=${user.id}`)
  const { id, name, email, image } = user
  lastUserId = id
  const createdAt = Date.parse(user.createdAt)
  return { id, name, email, image, createdAt: Number.isNaN(createdAt) ? null : createdAt }
}

/**
 * Signed out here at once, whatever the service says and whenever it does. Never rejects. `takeLeave`
 * is what still has to be done in the name of the session, which lasts until then.
 */
export async function signOut(takeLeave: (token: string | null) => Promise<void>): Promise<void> {
  const token = getSessionToken()
  await clearSessionToken()
  takeLeave(token)
    .then(() =>
      fetchService('/server/auth/sign-out', { method: 'POST', body: {}, token, keepalive: true }),
    )
    .catch((error) => logError(`[auth] signOut fetch failed: ${describeError(error)}`))
}
