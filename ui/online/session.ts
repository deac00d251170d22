import { textOrNull } from '../../common/checks'
import { invokeSecretsClear, invokeSecretsLoad, invokeSecretsSave } from '../client/ipcClient'
import { describeError, logError } from '../client/logging'
import { recall } from '../kit/remember'

/** Where earlier versions kept the token in plain text. */
const PLAIN_TOKEN_KEY = 'quorvane:session-token'

let token: string | null = null
let session = new AbortController()
let lastWrite = Promise.resolve()

/** The bearer token of the signed-in user. */
export const getSessionToken = (): string | null => token

/**
 * Aborted when the user who is signed in now no longer is. Hand it to whatever is done for them alone:
 * requests, pauses, loops.
 */
export const sessionEnded = (): AbortSignal => session.signal

export function setSessionToken(newToken: string): Promise<void> {
  changeSession(newToken)
  return writeToken()
}

export function clearSessionToken(): Promise<void> {
  changeSession(null)
  return writeToken()
}

function changeSession(newToken: string | null) {
  const last = session
  session = new AbortController()
  token = newToken
  last.abort(new DOMException('The session has ended', 'AbortError'))
}

/** Runs before the first render, so that every reader finds the token in memory. */
export async function loadSessionToken(): Promise<void> {
  const plainToken = recall(PLAIN_TOKEN_KEY, textOrNull)
  if (plainToken) {
    await setSessionToken(plainToken)
    // Also after a failed write: signing in again costs less than a secret in plain text.
    localStorage.removeItem(PLAIN_TOKEN_KEY)
    return
  }
  try {
    changeSession(await invokeSecretsLoad())
  } catch (error) {
    logError(`[auth] loading the session token failed: ${describeError(error)}`)
  }
}

/** Brings the protected store in line with memory, one write after the other. Never rejects. */
function writeToken(): Promise<void> {
  lastWrite = lastWrite.then(async () => {
    const current = token
    try {
      await (current ? invokeSecretsSave(current) : invokeSecretsClear())
    } catch (error) {
      const reason = describeError(error)
      const safeReason = current ? reason.replaceAll(current, '<token>') : reason
      logError(`[auth] storing the session token failed: ${safeReason}`)
    }
  })
  return lastWrite
}
