import { Hono } from 'hono'
import type { NotificationItem, NotificationsPage } from '../common/online'
import type { SignedIn } from './session'

export interface NotificationsState {
  /** The latest one first. */
  notifications: NotificationItem[]
}

function markRead(
  account: NotificationsState,
  isMeant: (notification: NotificationItem) => boolean,
) {
  const readAt = new Date().toISOString()
  account.notifications = account.notifications.map((notification) =>
    notification.readAt === null && isMeant(notification)
      ? { ...notification, readAt }
      : notification,
  )
}

export const notifications = new Hono<SignedIn<NotificationsState>>()
  .get('/', (c) => {
    const { notifications: all } = c.var.account
    const { page, limit } = c.req.query()
    const end = Number(page) * Number(limit)
    const items = all.slice(end - Number(limit), end)
    return c.json<NotificationsPage>({ items, total: all.length })
  })
  .get('/unread-count', (c) =>
    c.json({ count: c.var.account.notifications.filter(({ readAt }) => readAt === null).length }),
  )
  .post('/read-all', (c) => {
    markRead(c.var.account, () => true)
    return c.json({})
  })
  .post('/:id/read', (c) => {
    markRead(c.var.account, ({ id }) => id === c.req.param('id'))
    return c.json({})
  })
