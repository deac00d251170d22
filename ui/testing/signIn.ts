import { vi } from 'vitest'
import { createRouter } from '../../service/router'
import { digestOf } from '../../service/session'
import { type Account, emptyState, newAccount } from '../../service/state'
import { setSessionToken } from '../online/session'

/**
 * Signs a user in to an online service of the test's own, which then stands behind `fetch`. `state`
 * is what that service knows of the user.
 */
export async function signIn(data: Partial<Account> = {}) {
  const state = { ...newAccount('Lan'), teams: [], ...data }
  const session = { tokenDigest: digestOf('secret'), userId: state.user.id }
  const service = createRouter({ ...emptyState(), accounts: [state], sessions: [session] })
  const ask: typeof fetch = (input, init) => service.fetch(new Request(input, init))
  vi.stubGlobal('fetch', vi.fn(ask))
  vi.stubGlobal('api', {
    push: { start: async () => 'device', stop: async () => {} },
    ...(globalThis as { api?: object }).api,
    secrets: { save: async () => {}, clear: async () => {} },
  })
  await setSessionToken('secret')
  return { state, answerNext: service.answerNext }
}
