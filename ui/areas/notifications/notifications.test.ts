/*
 * Checks the requests of the inbox against a pretended service: paging and marking in one run,
 * then how answers of the wrong form are read.
 */
import { expect, test, vi } from 'vitest'
import { signIn } from '../../testing/signIn'
import {
  fetchNotifications,
  fetchUnreadCount,
  markAllNotificationsRead,
  markNotificationRead,
} from './notifications'

test('the inbox comes in pages, and what is read no longer counts', async () => {
  const createdAt = '2026-01-02T03:04:05.000Z'
  await signIn({
    notifications: ['c', 'a/b c', 'a'].map((id) => ({
      id,
      title: id,
      body: '',
      link: null,
      readAt: null,
      createdAt,
    })),
  })
  // The slash and the space show that the id is encoded; unencoded, it would make a different
  // path.
  await markNotificationRead('a/b c')
  expect(await fetchUnreadCount()).toBe(2)
  expect(await fetchNotifications(1, 2)).toMatchObject({
    items: [
      { id: 'c', readAt: null },
      { id: 'a/b c', readAt: expect.any(String) },
    ],
    total: 3,
  })
  await markAllNotificationsRead()
  expect(await fetchUnreadCount()).toBe(0)
  // With two to a page, the third notification stands alone on page 2, while the total still
  // counts all three.
  expect(await fetchNotifications(2, 2)).toMatchObject({ items: [{ id: 'a' }], total: 3 })
})

const item = { id: 'a', title: 'Sale', body: '', link: null, readAt: null, createdAt: '2026-01-02' }

// A bad entry is dropped and a bad field gets a default: `body: {}` becomes '', `link: 5` becomes
// null, the total 'x' becomes 0. An answer that is no object at all is refused.
test.each([
  [{}, { items: [], total: 0 }],
  [
    { items: [null, { ...item, body: {}, link: 5 }, { id: 'b' }], total: 'x' },
    { items: [item], total: 0 },
  ],
  [null, 'Không tải được thông báo. Thử lại sau ít phút.'],
  [[], 'Không tải được thông báo. Thử lại sau ít phút.'],
])('of the answer %j it reads %j', async (answer, expected) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { answerNext } = await signIn()
  answerNext('/server/notifications', () => Response.json(answer))
  // A rejection becomes its message, so one comparison serves both outcomes.
  expect(await fetchNotifications(1, 10).catch(({ message }) => message)).toEqual(expected)
})
