// What the online service answers. Its answers about an area are in the file of that area.

import { z } from 'zod'
import { flag, maybe, text, textOrNull } from './checks'

/** The service gives a balance without a limit as a very large number. */
export const UNLIMITED_THRESHOLD = 1_000_000_000

/** Who is signed in. */
export const onlineUser = z.object({
  id: text,
  name: text.catch(''),
  /** Empty when the user gave none. */
  email: text.catch(''),
  /** Address of the user's picture. */
  image: textOrNull,
  /** An ISO date. */
  createdAt: text.catch(''),
})
export type OnlineUser = z.infer<typeof onlineUser>

/** The answer to a computer that asks to be signed in. */
export const deviceCode = z.object({
  /** Known to that computer alone, which gets its session token for it. */
  code: text,
  /** What the user types to sign that computer in from another one. */
  userCode: maybe(text),
  /** The page where the user approves it. */
  verificationUrl: text,
  /** The page that asks for `userCode`. */
  manualUrl: maybe(text),
})
export type DeviceCode = z.infer<typeof deviceCode>

export const deviceCheckResult = z.object({
  /** "pending", "authorized" or another value. */
  status: text,
  /** Meaningful only when authorized. */
  sessionToken: text.catch(''),
})
export type DeviceCheckResult = z.infer<typeof deviceCheckResult>

/** What comes as JSON over the socket of a computer that waits to be signed in. */
export interface DeviceMessage {
  type: 'authorized' | 'denied' | 'cancelled'
}

/** What the service may change without a new version; a screen hides what is null. */
export const appConfig = z.object({
  communityUrl: textOrNull,
  zaloGroupUrl: textOrNull,
  phone: textOrNull,
  tutorialSeen: flag.catch(false),
})
export type AppConfig = z.infer<typeof appConfig>

/** A flag is on when its value is truthy. */
export const featureFlags = z.record(text, z.unknown())
export type FeatureFlags = z.infer<typeof featureFlags>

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
