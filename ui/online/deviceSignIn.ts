import { type DeviceCheckResult, deviceCheckResult, deviceCode } from '../../common/online'
import { hostPlatform, invokeAppGetDeviceName, invokeShellOpenUrl } from '../client/ipcClient'
import { describeError, logError, logInfo } from '../client/logging'
import { waitDeviceSocket } from './deviceSocket'
import { pause } from './pause'
import { API_BASE } from './service'
import {
  answerOf,
  fetchService,
  LONGEST_WAIT_MS,
  type ServiceRequest,
  UnreachableError,
} from './serviceRequest'
import { setSessionToken } from './session'

export type SignInMethod = 'google' | 'apple'

/** A sign-in that waits for the user's approval in the browser. */
export interface DeviceLogin {
  /** Known to this application and the service only. */
  code: string
  /** With it, the sign-in can be approved on another computer; may be empty. */
  userCode: string
  /** The page that asks for the approval. */
  verificationUrl: string
  /** The page where the user types the `userCode`. */
  manualUrl: string
}

const LONGEST_SIGN_IN_MS = 30 * 60_000
const RECONNECT_AFTER_MS = 2000
const POLL_EVERY_MS = 3000
const PICK_UPS = 4
const PICK_UP_EVERY_MS = 1500

/** The user, or time, has ended this sign-in. */
class DeviceCodeExpiredError extends Error {
  override readonly name = 'DeviceCodeExpiredError'

  constructor() {
    super('Device code expired or denied')
  }
}

/**
 * Nobody is signed in yet, or somebody else still is. An answer may hold the token, which the
 * browser would keep on the disk.
 */
function askAnonymously(path: string, { signal, ...request }: ServiceRequest) {
  const silence = AbortSignal.timeout(LONGEST_WAIT_MS)
  return fetchService(`/server/device/${path}`, {
    ...request,
    signal: signal ? AbortSignal.any([signal, silence]) : silence,
    token: null,
    cache: 'no-store',
  })
}

const SYSTEM_NAMES: Record<string, string> = { darwin: 'macOS', win32: 'Windows', linux: 'Linux' }

/** By this name the user recognises the computer that asks to be signed in. */
export async function buildDeviceName(): Promise<string> {
  const platform = hostPlatform()
  const name = `Quorvane Desktop (${SYSTEM_NAMES[platform] ?? platform})`
  const computer = await invokeAppGetDeviceName().catch(() => '')
  return computer ? `${computer} · ${name}` : name
}

/** Asks for a new code and opens the page in the browser where the user approves it. */
export async function deviceInitiate(
  method: SignInMethod,
  signal: AbortSignal,
): Promise<DeviceLogin> {
  logInfo(`[device-login] starting flow method=${method} api=${API_BASE}`)
  const unanswered = (cause: unknown) => {
    const reason = describeError(cause)
    logError(`[device-login] initiate fetch failed: ${reason}`)
    throw new UnreachableError(`Failed to reach device initiate endpoint: ${reason}`, { cause })
  }
  const body = { deviceName: await buildDeviceName() }
  const request = { method: 'POST', body, signal } as const
  const response = await askAnonymously('initiate', request).catch(unanswered)
  if (!response.ok) {
    logError(`[device-login] initiate non-ok status=${response.status}`)
    throw new Error(`Failed to initiate device login (status ${response.status})`)
  }
  const answer = await answerOf(response, deviceCode).catch(unanswered)
  logInfo('[device-login] code received')
  const page = new URL(answer.verificationUrl)
  page.searchParams.set('provider', method)
  const login = {
    code: answer.code,
    userCode: answer.userCode ?? '',
    verificationUrl: page.href,
    manualUrl: answer.manualUrl ?? `${page.origin}/device`,
  }
  signal.throwIfAborted() // else a page would open for a code that nobody waits for
  logInfo('[device-login] opening browser')
  await invokeShellOpenUrl(login.verificationUrl).catch((error) =>
    logError(`[device-login] openUrl failed: ${describeError(error)}`),
  )
  return login
}

/** Withdraws the code. Nobody waits for it. */
export function postDeviceCancel(code: string): void {
  askAnonymously('cancel', { method: 'POST', body: { code }, keepalive: true }).catch((error) =>
    logError(`[device-login] cancel failed (ignored): ${describeError(error)}`),
  )
}

/** Waits until the user has approved the code; then the session token is stored. */
export async function deviceWait(code: string, signal: AbortSignal): Promise<string> {
  // The browser would tell the user that they are signed in, where nobody waits for it any more.
  const withdraw = () => postDeviceCancel(code)
  addEventListener('pagehide', withdraw)
  const token = await waitForToken(code, signal).finally(() =>
    removeEventListener('pagehide', withdraw),
  )
  if (!token) {
    logError('[device-login] timed out waiting for authorization')
    throw new Error('Device login timed out')
  }
  signal.throwIfAborted()
  await setSessionToken(token)
  return token
}

/** Null when the time is over. */
async function waitForToken(code: string, signal: AbortSignal) {
  const deadline = Date.now() + LONGEST_SIGN_IN_MS
  const token = await socketWaitLoop(code, deadline, signal)
  if (token) return token
  logInfo('[device-login] ws unavailable, falling back to polling')
  return pollDeviceCode(code, deadline, signal)
}

/** Null when the service accepts no socket, or the time is over. */
async function socketWaitLoop(code: string, deadline: number, signal: AbortSignal) {
  while (Date.now() < deadline) {
    const end = await waitDeviceSocket(code, signal, deadline - Date.now())
    signal.throwIfAborted()
    if (end === 'authorized') {
      logInfo('[device-login] authorized (ws)')
      return pickUpToken(code, signal)
    }
    if (end === 'denied') {
      logError('[device-login] denied via ws')
      throw new DeviceCodeExpiredError()
    }
    if (end === 'refused') return null

    logInfo('[device-login] ws dropped, reconnecting')
    const result = await checkWhileWaiting(code, signal, 'reconnect heartbeat failed (ignored)')
    if (result?.status === 'authorized') {
      logInfo('[device-login] authorized (during ws gap)')
      return result.sessionToken
    }
    await pause(RECONNECT_AFTER_MS, signal)
  }
  return null
}

async function pollDeviceCode(code: string, deadline: number, signal: AbortSignal) {
  while (Date.now() < deadline) {
    await pause(POLL_EVERY_MS, signal)
    const result = await checkWhileWaiting(code, signal, 'poll failed, retrying')
    if (result?.status === 'authorized') {
      logInfo('[device-login] authorized (poll)')
      return result.sessionToken
    }
  }
  return null
}

/** The service has said that the code is approved, so the token must come soon. */
async function pickUpToken(code: string, signal: AbortSignal) {
  for (let attempt = 1; attempt <= PICK_UPS; attempt++) {
    const failureLog = `token pickup failed (attempt ${attempt})`
    const result = await checkWhileWaiting(code, signal, failureLog)
    if (result?.status === 'authorized') return result.sessionToken
    if (result) {
      logError(`[device-login] expected authorized, got ${result.status} (attempt ${attempt})`)
    }
    if (attempt < PICK_UPS) await pause(PICK_UP_EVERY_MS, signal)
  }
  throw new Error('Device authorization did not complete')
}

/** Null when the service could not be asked, which is no reason to stop waiting. */
async function checkWhileWaiting(code: string, signal: AbortSignal, failureLog: string) {
  try {
    return await checkDeviceCode(code, signal)
  } catch (error) {
    signal.throwIfAborted()
    if (error instanceof DeviceCodeExpiredError) throw error
    logError(`[device-login] ${failureLog}: ${describeError(error)}`)
    return null
  }
}

async function checkDeviceCode(code: string, signal: AbortSignal): Promise<DeviceCheckResult> {
  const response = await askAnonymously(`check?code=${encodeURIComponent(code)}`, { signal })
  if (response.ok) return answerOf(response, deviceCheckResult)
  if (response.status === 404) {
    logError('[device-login] code expired or denied')
    throw new DeviceCodeExpiredError()
  }
  logError(`[device-login] check non-ok status=${response.status}`)
  return { status: 'pending', sessionToken: '' }
}
