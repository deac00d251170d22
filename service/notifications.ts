/*
 * Serves the signed-in user's notifications: a page of them, the number of unread ones, adding
 * one, and marking them as read. The list lies in the account, newest first, and changes by being
 * replaced with a new array rather than in place. A new notification also goes to the push sender.
 */
import { Hono } from 'hono'
import { z } from 'zod'
import { text } from '../common/checks'
import type { NotificationItem, NotificationsPage } from '../common/notifications'
import { bodyOf } from './body'
import type { PushSender } from './pushSender'
import type { SignedIn } from './session'

export interface NotificationsState {
  /** The latest one first. */
  notifications: NotificationItem[]
}

const MOST_KEPT = 500

const newNotification = z.object({
  title: text.max(200).regex(/\S/),
  body: text.max(2000).default(''),
  link: text.max(2000).nullable().default(null),
})

/**
 * Those read earlier keep their first `readAt`. An id that matches nothing changes nothing.
 */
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

export const notifications = (sender: PushSender) =>
  new Hono<SignedIn<NotificationsState>>()
    .get('/', (c) => {
      const { notifications: all } = c.var.account
      const { page, limit } = c.req.query()
      // Pages count from 1: page 2 with a limit of 20 ends at 40 and holds the items 20 to 39.
      const end = Number(page) * Number(limit)
      const items = all.slice(end - Number(limit), end)
      return c.json<NotificationsPage>({ items, total: all.length })
    })
    .post('/', async (c) => {
      const { account, session } = c.var
      const notification: NotificationItem = {
        id: crypto.randomUUID(),
        ...(await bodyOf(c, newNotification)),
        readAt: null,
        createdAt: new Date().toISOString(),
      }
      // The list is read after the body has arrived, so one added in the meantime isn't lost.
      // Beyond 500, the oldest drops out.
      account.notifications = [notification, ...account.notifications].slice(0, MOST_KEPT)
      sender.send(session.userId, notification)
      return c.json({})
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
