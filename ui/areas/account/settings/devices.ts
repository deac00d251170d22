import { type LinkedDeviceClaim, linkedDeviceClaim } from '../../../../common/account'
import { describeError, logError, logInfo } from '../../../client/logging'
import {
  answerOf,
  fetchService,
  LONGEST_WAIT_MS,
  UnreachableError,
} from '../../../online/serviceRequest'

export type ClaimResult =
  | { status: 'claimed'; device: LinkedDeviceClaim }
  /** Somebody is signed in with this code already. */
  | { status: 'used' }
  | { status: 'invalid' }

const unanswered = (path: string) => (cause: unknown) => {
  const reason = describeError(cause)
  logError(`[devices] POST ${path} fetch failed: ${reason}`)
  throw new UnreachableError(`Failed to reach device endpoint: ${reason}`, { cause })
}

async function postDevice(path: string, body: object) {
  const signal = AbortSignal.timeout(LONGEST_WAIT_MS)
  return fetchService(path, { method: 'POST', body, signal }).catch(unanswered(path))
}

/** Finds the computer that shows this code on its sign-in screen. */
export async function claimDevice(userCode: string): Promise<ClaimResult> {
  logInfo('[devices] claimDevice')
  const path = '/server/device/claim'
  const response = await postDevice(path, { userCode })
  if (!response.ok) return { status: response.status === 409 ? 'used' : 'invalid' }
  const device = await answerOf(response, linkedDeviceClaim).catch(unanswered(path))
  return { status: 'claimed', device }
}

/** Signs the computer in as this user. False when it no longer waits for that. */
export async function authorizeDevice(code: string): Promise<boolean> {
  logInfo('[devices] authorizeDevice')
  return (await postDevice('/server/device/authorize', { code })).ok
}

export async function denyDevice(code: string): Promise<boolean> {
  logInfo('[devices] denyDevice')
  return (await postDevice('/server/device/deny', { code })).ok
}
