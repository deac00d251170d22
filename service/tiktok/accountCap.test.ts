/*
 * Checks how posts to a TikTok account are counted per day, by claiming them through the router at
 * moments the test picks. Claims come first and the count is asked for afterwards, since both work
 * on the same state.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRouter } from '../router'
import { signedInState } from '../signedInState'
import { newAccount } from '../state'

const DAY_MS = 24 * 3600_000

// Only `Date` is faked, so real timers go on running for whatever waits on them.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

test('counts the posts of an account today, each once', async () => {
  const { fetch } = createRouter(signedInState(newAccount('Lan'), 'secret'))
  const post = (path: string, body: object, token = 'secret') =>
    fetch(
      new Request(`http://127.0.0.1/server/tiktok/account-cap${path}`, {
        method: 'POST',
        headers: { Authorization: `Bearer ${token}` },
        body: JSON.stringify(body),
      }),
    )
  const consume = async (username: string, jobId: string) =>
    (await post('/consume', { username, jobId })).ok
  const cap = async (username: string) => (await post('', { username })).json()

  // The faked clock stands still, so adding the day again below returns to the very moment at
  // which the test began.
  vi.setSystemTime(Date.now() - DAY_MS)
  expect(await consume('shop_a', 'yesterday')).toBe(true)
  vi.setSystemTime(Date.now() + DAY_MS)
  for (const job of ['one', 'one', 'two', 'yesterday']) await consume('SHOP_A', job)
  await consume('shop_b', 'three')
  // `one` counts once, and `yesterday` is already known from the day before, so 2 are used and 20
  // - 2 = 18 remain. Capitals and a leading @ make no other account.
  expect(await cap('@shop_a')).toEqual({ remaining: 18, used: 2, limit: 20 })

  for (let job = 0; job < 20; job++) await consume('shop_a', `${job}`)
  // Claims beyond the limit are still recorded: 2 + 20 = 22, while `remaining` stops at 0.
  expect(await cap('shop_a')).toEqual({ remaining: 0, used: 22, limit: 20 })
  expect((await post('', { username: 'shop_a' }, 'other')).status).toBe(401)
  expect((await post('/consume', { username: 'shop_a' })).status).toBe(400)
})
