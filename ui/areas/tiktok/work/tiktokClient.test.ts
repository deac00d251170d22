/*
 * Checks that a quota request without a session still reaches the host, with an empty token and
 * the service address.
 */
import { expect, test, vi } from 'vitest'
import { API_BASE } from '../../../online/service'
import { invokeTiktokDailyQuota } from './tiktokClient'

test('sends an empty token while signed out', async () => {
  const invoke = vi.fn(async () => {})
  vi.stubGlobal('api', { invoke })
  await invokeTiktokDailyQuota([])
  const session = { token: '', apiBaseUrl: API_BASE }
  expect(invoke.mock.calls).toEqual([['tiktok:daily_quota', { accounts: [] }, session]])
})
