/** What the online service says about its push project. */
export interface PushConfig {
  apiKey: string
  appId: string
  projectId: string
  messagingSenderId: string
  vapidKey: string
}

export interface PushPayload {
  notificationId: string | null
  title: string
  body: string
  link: string | null
}
