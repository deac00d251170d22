/*
 * Asks the router directly, without a server, as a signed-in account that holds the token
 * `secret`.
 */
import { expect, test } from 'vitest'
import { createRouter } from './router'
import { signedInState } from './signedInState'
import { newAccount } from './state'

test('a channel tells its videos page by page, and only those of names that TikTok allows', async () => {
  const service = createRouter(signedInState(newAccount('Lan'), 'secret'))
  const ask = async (path: string, token = 'secret') => {
    const headers = { Authorization: `Bearer ${token}` }
    const url = `http://127.0.0.1/server/tiktok/user/${path}`
    const answer = await service.fetch(new Request(url, { headers }))
    return answer.ok ? answer.json() : answer.status
  }
  const { uniqueId, videoCount } = await ask('shop_a')
  expect(uniqueId).toBe('shop_a')
  const first = await ask('shop_a/videos?cursor=0&count=30')
  // The cursor of the first page starts the second: 0 to 30, then 30 to 42. Thirty and twelve
  // different ids make up `videoCount`, so nothing is skipped or repeated.
  const last = await ask(`shop_a/videos?cursor=${first.cursor}&count=30`)
  expect([first.hasMore, last.hasMore]).toEqual([true, false])
  const ids = [...first.videos, ...last.videos].map(({ id }) => id)
  expect(new Set(ids).size).toBe(videoCount)

  // The hyphen fails the name pattern, and so does the slash that `%2F` stands for.
  expect(await Promise.all([ask('no-name'), ask('a%2Fb/videos')])).toEqual([404, 404])
  expect(await ask('shop_a', 'old')).toBe(401)
})
