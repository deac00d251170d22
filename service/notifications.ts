import { Hono } from 'hono'
import type { NotificationItem, NotificationsPage } from '../common/online'

export interface NotificationsState {
  /** The latest one first. */
  notifications: NotificationItem[]
}

export function notifications(state: NotificationsState) {
  const markRead = (isMeant: (notification: NotificationItem) => boolean) => {
    const readAt = new Date().toISOString()
    state.notifications = state.notifications.map((notification) =>
      notification.readAt === null && isMeant(notification)
        ? { ...notification, readAt }
        : notification,
    )
  }
  return new Hono()
    .get('/', (c) => {
      const { page, limit } = c.req.query()
      const end = Number(page) * Number(limit)
      const items = state.notifications.slice(end - Number(limit), end)
      return c.json<NotificationsPage>({ items, total: state.notifications.length })
    })
    .get('/unread-count', (c) =>
      c.json({ count: state.notifications.filter(({ readAt }) => readAt === null).length }),
    )
    .post('/read-all', (c) => {
      markRead(() => true)
      return c.json({})
    })
    .post('/:id/read', (c) => {
      markRead(({ id }) => id === c.req.param('id'))
      return c.json({})
    })
}
