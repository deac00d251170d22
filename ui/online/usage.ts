import type { UsagePing } from '../../common/online'
import { isUserActive } from '../kit/isUserActive'
import { storedTheme } from '../kit/theme'
import { getSessionToken } from './session'
import { getDeviceId, getDeviceInfo, newSessionId } from './telemetryDevice'
import { sendUsagePing } from './telemetryRequests'

/** After a longer one, a new session of use begins. */
const LONGEST_PAUSE_MS = 1_800_000
/** Between the pings of a user who goes from screen to screen. */
const SHORTEST_PING_GAP_MS = 15_000

/** These outlive a sign-out. */
let usageSession = { sessionId: '', sessionStartedAt: '', sessionSeconds: 0 }
let lastActiveAt = 0

/** What no ping has taken along yet. */
let usageDelta = 0
let screens = new Map<string, { seconds: number; visits: number }>()
let lastPingAt = 0

let currentScreen: string | null = null
/** Null while the user is elsewhere. */
let activeSince: number | null = null

export function ensureUsageSession(): void {
  const now = Date.now()
  if (!usageSession.sessionId || now - lastActiveAt > LONGEST_PAUSE_MS) {
    usageSession = {
      sessionId: newSessionId(),
      sessionStartedAt: new Date(now).toISOString(),
      sessionSeconds: 0,
    }
  }
  lastActiveAt = now
}

export function resumeActiveClock(): void {
  if (!isUserActive()) return
  ensureUsageSession()
  activeSince ??= Date.now()
}

export function pauseActiveClock(): void {
  accumulateActiveTime()
  activeSince = null
}

/** Counts whole seconds; the rest is carried on. */
function accumulateActiveTime(): void {
  if (activeSince === null) return
  const now = Date.now()
  // An active user is counted every minute, so the computer slept.
  if (now - activeSince > LONGEST_PAUSE_MS) {
    activeSince = now
    ensureUsageSession()
    return
  }
  const seconds = Math.floor((now - activeSince) / 1000)
  if (seconds <= 0) return
  usageSession.sessionSeconds += seconds
  usageDelta += seconds
  if (currentScreen) countScreen(currentScreen, { seconds, visits: 0 })
  lastActiveAt = now
  activeSince += seconds * 1000
}

function countScreen(name: string, { seconds, visits }: { seconds: number; visits: number }) {
  const counted = screens.get(name) ?? { seconds: 0, visits: 0 }
  screens.set(name, { seconds: counted.seconds + seconds, visits: counted.visits + visits })
}

export function enterScreen(name: string): void {
  if (name === currentScreen) return
  accumulateActiveTime()
  currentScreen = name
  countScreen(name, { seconds: 0, visits: 1 })
  if (isUserActive()) activeSince ??= Date.now()
  if (Date.now() - lastPingAt >= SHORTEST_PING_GAP_MS) ping()
}

/** The next screen counts as entered, also when it is the same. */
export function leaveScreen(): void {
  activeSince = null
  currentScreen = null
}

export function ping(): void {
  lastPingAt = Date.now()
  flushUsage()
}

/** Sends what was counted. What doesn't arrive goes with the next ping. */
export async function flushUsage(keepalive = false): Promise<void> {
  accumulateActiveTime()
  const deviceInfo = getDeviceInfo()
  if (!deviceInfo || !getSessionToken() || (usageDelta === 0 && screens.size === 0)) return

  // Taken out first, so that a ping that overlaps with this one counts nothing twice.
  const sent = { usageDelta, screens }
  usageDelta = 0
  screens = new Map()
  const arrived = await sendUsagePing(
    {
      ...usageSession,
      usageDelta: sent.usageDelta,
      deviceId: getDeviceId(),
      ...deviceInfo,
      theme: storedTheme() ?? undefined,
      screens: Array.from(sent.screens, ([screen, counts]) => ({ screen, ...counts })),
    } satisfies UsagePing,
    keepalive,
  )
  if (arrived) return
  usageDelta += sent.usageDelta
  for (const [name, counts] of sent.screens) countScreen(name, counts)
}
