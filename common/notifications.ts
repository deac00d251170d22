/** What the online service says about its push project. */
export interface PushConfig {
  apiKey: string
  appId: string
  projectId: string
  messagingSenderId: string
  vapidKey: string
}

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

export interface NotificationItem {
  id: string
  title: string
  /** May hold line breaks. */
  body: string
  /** An "https://" address or a path inside the application. */
  link: string | null
  /** An ISO date, as is `createdAt`; null while unread. */
  readAt: string | null
  createdAt: string
}

export interface NotificationsPage {
  items: NotificationItem[]
  /** Of all pages. */
  total: number
}
