import type { LinkedDeviceClaim } from '../../../common/account'
import { describeError, logError, logInfo } from '../../client/logging'
import { fetchService, LONGEST_WAIT_MS, UnreachableError } from '../../online/serviceRequest'

export type ClaimResult =
  | { status: 'claimed'; device: LinkedDeviceClaim }
  /** Somebody is signed in with this code already. */
  | { status: 'used' }
  | { status: 'invalid' }

async function postDevice(path: string, body: object) {
  const signal = AbortSignal.timeout(LONGEST_WAIT_MS)
  return fetchService(path, { method: 'POST', body, signal }).catch((cause) => {
    const reason = describeError(cause)
    logError(`[devices] POST ${path} fetch failed: ${reason}`)
    throw new UnreachableError(`Failed to reach device endpoint: ${reason}`, { cause })
  })
}

/** Finds the computer that shows this code on its sign-in screen. */
export async function claimDevice(userCode: string): Promise<ClaimResult> {
  logInfo('[devices] claimDevice')
  const response = await postDevice('/server/device/claim', { userCode })
  if (!response.ok) return { status: response.status === 409 ? 'used' : 'invalid' }
  const { code, deviceName } = await response.json()
  return { status: 'claimed', device: { code, deviceName } }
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
