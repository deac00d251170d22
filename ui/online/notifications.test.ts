/*
 * Checks two requests about notifications against a stubbed fetch: how the count is taken out of
 * its answer, and how an id is put into the path.
 */
import { expect, test, vi } from 'vitest'
import { fetchUnreadCount, markNotificationRead } from './notifications'
import { API_BASE } from './service'

test('the unread count is a plain number', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ count: 3 }))
  expect(await fetchUnreadCount()).toBe(3)
})

test('an id with a slash stays one part of the path', async () => {
  const send = vi.fn(async () => Response.json({}))
  vi.stubGlobal('fetch', send)
  // Left unencoded, the slash would split the id into two segments.
  await markNotificationRead('a/b c')
  expect(send).toHaveBeenCalledWith(
    `${API_BASE}/server/notifications/a%2Fb%20c/read`,
    expect.objectContaining({ method: 'POST', body: undefined }),
  )
})
