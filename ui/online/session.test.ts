/*
 * Follows the session token through memory, the protected store and localStorage, and into the
 * request header. `stored` plays the protected store, which the session code reaches through the
 * stubbed `api`. Token and write queue are module state that outlasts a test, so each test begins
 * by clearing the token and waiting for that write.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { authHeaders } from './service'
import { clearSessionToken, getSessionToken, loadSessionToken, setSessionToken } from './session'

let stored: string | null
const secrets = {
  load: async () => stored,
  save: async (token: string) => {
    await new Promise((resolve) => setTimeout(resolve)) // slower than `clear`
    stored = token
  },
  clear: async () => {
    stored = null
  },
}

beforeEach(async () => {
  vi.stubGlobal('api', { secrets })
  localStorage.clear()
  await clearSessionToken()
})

// Run side by side, the slow save would end after the clear and leave "secret" stored; the queue
// makes the clear wait.
test('signing out right after signing in leaves no token stored', async () => {
  setSessionToken('secret')
  // Without this tick the queued write would read the token after the sign-out, find null and
  // never call `save`.
  await Promise.resolve() // the write is under way
  await clearSessionToken()
  expect(getSessionToken()).toBeNull()
  expect(stored).toBeNull()
})

test('a token in plain text moves into the protected store', async () => {
  localStorage.setItem('quorvane:session-token', 'old secret')
  await loadSessionToken()
  expect(getSessionToken()).toBe('old secret')
  expect(stored).toBe('old secret')
  expect(localStorage.length).toBe(0)
})

test('the stored token is there after a restart', async () => {
  // Set directly in the store, so the token in memory stays null until it is loaded.
  stored = 'secret'
  await loadSessionToken()
  expect(getSessionToken()).toBe('secret')
})

test('a failed write is logged without the token, and the session goes on', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const save = async (token: string) => {
    // The message repeats the token, which has to be replaced before the line is logged.
    throw new Error(`keyring is locked: ${token}`)
  }
  vi.stubGlobal('api', { secrets: { ...secrets, save } })
  await setSessionToken('secret')
  expect(getSessionToken()).toBe('secret')
  expect(log).toHaveBeenCalledWith(expect.stringContaining('keyring is locked'))
  expect(log).not.toHaveBeenCalledWith(expect.stringContaining('secret'))
})

test('the bearer header is there only with a token', async () => {
  const extra = { 'Content-Type': 'application/json' }
  // With undefined, authHeaders takes the session's token, which is null after the setup.
  expect(authHeaders(undefined, extra)).toEqual(extra)
  expect(authHeaders('', extra)).toEqual(extra)
  await setSessionToken('secret')
  expect(authHeaders(undefined, extra)).toEqual({ Authorization: 'Bearer secret', ...extra })
})
