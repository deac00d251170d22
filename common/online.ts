// What the online service answers. Its answers about an area are in the file of that area.

/** Who is signed in. */
export interface OnlineUser {
  id: string
  name: string
  /** Empty when the user gave none. */
  email: string
  /** Address of the user's picture. */
  image: string | null
  /** An ISO date. */
  createdAt: string
}

/** The answer to a computer that asks to be signed in. */
export interface DeviceCode {
  /** Known to that computer alone, which gets its session token for it. */
  code: string
  /** What the user types to sign that computer in from another one. */
  userCode?: string
  /** The page where the user approves it. */
  verificationUrl: string
  /** The page that asks for `userCode`. */
  manualUrl?: string
}

export interface DeviceCheckResult {
  /** "pending", "authorized" or another value. */
  status: string
  /** Meaningful only when authorized. */
  sessionToken: string
}

/** What comes as JSON over the socket of a computer that waits to be signed in. */
export interface DeviceMessage {
  type: 'authorized' | 'denied' | 'cancelled'
}

/** What the service may change without a new version; a screen hides what is null. */
export interface AppConfig {
  communityUrl: string | null
  zaloGroupUrl: string | null
  phone: string | null
  tutorialSeen: boolean
}

/** A flag is on when its value is truthy. */
export type FeatureFlags = Record<string, unknown>

/** What the user did, in snake_case. */
export interface TelemetryEvent {
  event: string
  props?: Record<string, unknown>
  appVersion?: string
}

/** How long the application was in use since the last ping. */
export interface UsagePing {
  sessionId: string
  /** An ISO date. */
  sessionStartedAt: string
  sessionSeconds: number
  /** Seconds that no ping has reported yet. */
  usageDelta: number
  deviceId: string
  deviceName: string
  platform: string
  osName: string
  osVersion: string
  appVersion: string
  theme?: string
  screens: { screen: string; seconds: number; visits: number }[]
}
