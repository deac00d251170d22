// What the online service answers. Its answers about Google Drive are in drive.ts.

/** What the service may change without a new version; a screen hides what is null. */
export interface AppConfig {
  communityUrl: string | null
  zaloGroupUrl: string | null
  phone: string | null
  tutorialSeen: boolean
}

/** A flag is on when its value is truthy. */
export type FeatureFlags = Record<string, unknown>

export interface Team {
  teamId: string
  name: string
  /** The user's own; "owner" in a team of theirs. */
  role: string
  isActive: boolean
}

export interface MyTeams {
  /** Of the active team. */
  name: string
  teams: Team[]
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
