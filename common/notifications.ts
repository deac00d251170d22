import { z } from 'zod'
import { listOf, number, text, textOrNull } from './checks'

/** What the online service says about its push project. */
export const pushConfig = z.object({
  apiKey: text,
  appId: text,
  projectId: text,
  messagingSenderId: text,
  vapidKey: text,
})
export type PushConfig = z.infer<typeof pushConfig>

/** What a receiver says first to the push sender. */
export interface PushHello {
  projectId: string
  /** Known to this device alone, which the sender recognises by it. */
  secret: string
  /** The `persistentId` of messages that need not come again. */
  received: string[]
}

/** As our own push sender delivers it. Others may send another form, so receivers check it. */
export interface PushMessage {
  persistentId: string
  notification: { title: string; body: string }
  data: { title: string; body: string; notificationId: string; link: string | null }
}

/** What the page learns of a message. */
export interface PushPayload {
  notificationId: string | null
  title: string
  body: string
  link: string | null
}

const notificationItem = z.object({
  id: text,
  title: text,
  /** May hold line breaks. */
  body: text.catch(''),
  /** An "https://" address or a path inside the application. */
  link: textOrNull,
  /** An ISO date, as is `createdAt`; null while unread. */
  readAt: textOrNull,
  createdAt: text.catch(''),
})
export type NotificationItem = z.infer<typeof notificationItem>

export const notificationsPage = z.object({
  items: listOf(notificationItem).default([]),
  /** Of all pages. */
  total: number.catch(0),
})
export type NotificationsPage = z.infer<typeof notificationsPage>
