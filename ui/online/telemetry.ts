/*
 * Connects the router, the window's focus and visibility, the host's quitting and a heartbeat to
 * the usage counters. `running` stands for the one active run, and aborting it removes its
 * listeners and its timer. stopTelemetry sends what is left before it aborts, and a later start
 * makes a run of its own.
 */
import type { AnyRouter } from '@tanstack/react-router'
import { onHostEvent } from '../client/ipcClient'
import { isUserActive } from '../kit/isUserActive'
import { loadDeviceInfo } from './telemetryDevice'
import { telemetrySent } from './telemetryRequests'
import { abandonAllFlows } from './trackFlow'
import {
  ensureUsageSession,
  enterScreen,
  flushUsage,
  leaveScreen,
  pauseActiveClock,
  ping,
  resumeActiveClock,
} from './usage'

const HEARTBEAT_MS = 60_000

/** Aborted by `stopTelemetry`. */
let running: AbortController | null = null

/** Counts how long the application is used, and on which screens, until `stopTelemetry`. */
export async function startTelemetry(router: AnyRouter): Promise<void> {
  if (running) return
  // Set before the first await, so that a second start returns even while the device info is
  // loading.
  running = new AbortController()
  const { signal } = running
  await loadDeviceInfo()
  // Asks this run's own signal, because after a stop and a new start `running` already belongs to
  // the later run.
  if (signal.aborted) return

  ensureUsageSession()
  resumeActiveClock()
  const enterCurrentScreen = () => {
    // The path of the route, in which "$projectId" stands for the project.
    const { fullPath = '/' } = router.state.matches.at(-1) ?? {}
    enterScreen(screenNameFromRoute(fullPath))
  }
  const unsubscribe = router.subscribe('onResolved', enterCurrentScreen)
  enterCurrentScreen()

  const onVisibilityChange = () => (isUserActive() ? resumeActiveClock() : pauseActiveClock())
  document.addEventListener('visibilitychange', onVisibilityChange, { signal })
  addEventListener('focus', resumeActiveClock, { signal })
  addEventListener('blur', pauseActiveClock, { signal })
  addEventListener('pagehide', sendLast, { signal })
  // A browser that ends takes along what is still under way.
  const stopListening = onHostEvent('app:quitting', () => {
    // Comes first, so that the last requests are under way when telemetrySent collects them.
    stopTelemetry()
    return telemetrySent()
  })
  const heartbeat = setInterval(() => isUserActive() && ping(), HEARTBEAT_MS)
  signal.addEventListener('abort', () => {
    clearInterval(heartbeat)
    unsubscribe()
    stopListening()
  })
}

export function stopTelemetry(): void {
  if (!running) return
  sendLast()
  running.abort()
  running = null
  leaveScreen()
}

function sendLast() {
  flushUsage(true)
  abandonAllFlows()
}

/** Such as "projects_video_workflow". */
export function screenNameFromRoute(routeId: string): string {
  const segments = routeId.split('/').filter((segment) => segment && !segment.startsWith('$'))
  // "/projects/$projectId/video-workflow" leaves "projects" and "video-workflow", whose hyphen
  // becomes "_"; "/" leaves nothing and is called "home".
  return segments.join('_').replace(/\W/g, '_').toLowerCase() || 'home'
}
