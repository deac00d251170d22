import { expect, test } from 'vitest'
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
  expect(await fetchNotifications(2, 2)).toMatchObject({ items: [{ id: 'a' }], total: 3 })
})
