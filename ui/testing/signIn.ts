import { vi } from 'vitest'
import { createRouter, emptyState, type ServiceState } from '../../service/router'
import { setSessionToken } from '../online/session'

/** Signs a user in to an online service of the test's own, which then stands behind `fetch`. */
export async function signIn(data: Partial<ServiceState> = {}) {
  const state = { ...emptyState(), sessionTokens: ['secret'], ...data }
  const service = createRouter(state)
  const ask: typeof fetch = (input, init) => service.fetch(new Request(input, init))
  vi.stubGlobal('fetch', vi.fn(ask))
  vi.stubGlobal('api', {
    ...(globalThis as { api?: object }).api,
    secrets: { save: async () => {}, clear: async () => {} },
  })
  await setSessionToken('secret')
  return { state, answerNext: service.answerNext }
}
