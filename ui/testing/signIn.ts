import { vi } from 'vitest'
import { createRouter } from '../../service/router'
import { signedInState } from '../../service/signedInState'
import { type Account, newAccount } from '../../service/state'
import { setSessionToken } from '../online/session'

const realFetch = fetch

/**
 * Signs a user in to an online service of the test's own, which then stands behind `fetch`. `state`
 * is what that service knows of the user.
 */
export async function signIn(data: Partial<Account> = {}) {
  const state = { ...newAccount('Lan'), teams: [], ...data }
  const service = createRouter(signedInState(state, 'secret'))
  const ask: typeof fetch = (input, init) =>
    String(input).startsWith('data:') ? realFetch(input) : service.fetch(new Request(input, init))
  vi.stubGlobal('fetch', vi.fn(ask))
  vi.stubGlobal('api', {
    push: { start: async () => 'device', stop: async () => {} },
    ...(globalThis as { api?: object }).api,
    secrets: { save: async () => {}, clear: async () => {} },
  })
  await setSessionToken('secret')
  return { state, answerNext: service.answerNext }
}
