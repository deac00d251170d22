/*
 * Runs telemetry against a fake service, a stubbed host and fake timers, and compares the pings
 * and events that arrive. The clock stands still until `wait` or a change of the system time moves
 * it, and `wait` also lets pending promises run. Each test signs in first and stops telemetry at
 * its end, because a run is module state and would otherwise reach into the next test.
 */
import type { AnyRouter } from '@tanstack/react-router'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { UsagePing } from '../../common/online'
import { signIn } from '../testing/signIn'
import { clearSessionToken, setSessionToken } from './session'
import { screenNameFromRoute, startTelemetry, stopTelemetry } from './telemetry'
import { syncTelemetryConfig } from './telemetryRequests'
import { trackFlowStart } from './trackFlow'

const MINUTE = 60_000
const deviceInfo = {
  appVersion: '1.7.2',
  platform: 'linux',
  osName: 'Linux',
  osVersion: '6.1',
  deviceName: 'MAY-LAN',
}
const getTelemetryInfo = vi.fn(async () => deviceInfo)
const setRemoteConfig = vi.fn(async () => {})
/** What the page does when the host is about to quit. */
let quitting = async () => {}
/**
 * Keeps the handler whatever the event is called, so `quitting` is the one registered last.
 */
const on = (_: string, handler: typeof quitting) => {
  quitting = handler
  return () => {}
}
const hasFocus = vi.spyOn(document, 'hasFocus')

/** Each test has its own day. */
let today = Date.now()

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  service = await signIn()
  const { api } = globalThis as { api?: object }
  // Spread first, so that what `api` held after the sign-in stays, apart from these three members.
  vi.stubGlobal('api', { ...api, on, getTelemetryInfo, invoke: setRemoteConfig })
  hasFocus.mockReturnValue(true)
  // 1440 minutes are a day, far more than the 31-minute pause after which a test below expects a
  // new session.
  today += 1440 * MINUTE
  vi.useFakeTimers({ now: today })
  onTestFinished(() => {
    // Comes before the return to real timers, since the heartbeat was made by the fake setInterval
    // and has to be cleared by its counterpart.
    stopTelemetry()
    vi.useRealTimers()
  })
})

/** A router that opens what it is told. */
function createScreens() {
  const listeners = new Set<() => void>()
  // startTelemetry uses just `state.matches` and `subscribe` of a router, so the fake has nothing
  // else.
  const state = { matches: [{ fullPath: '/' }] }
  return {
    listeners,
    router: {
      state,
      subscribe(_: string, listener: () => void) {
        listeners.add(listener)
        return () => listeners.delete(listener)
      },
    } as unknown as AnyRouter,
    async open(fullPath: string) {
      state.matches = [{ fullPath }]
      for (const listener of listeners) listener()
      await wait(0)
    },
  }
}

const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const focus = (has: boolean) => {
  hasFocus.mockReturnValue(has)
  dispatchEvent(new Event(has ? 'focus' : 'blur'))
}
/** Of a service that takes a request and never answers. */
const silence = ({ signal }: Request) =>
  new Promise<never>((_, reject) => {
    // Rejects as fetch does when its signal is aborted, so a request with a time limit still ends.
    signal.onabort = () => reject(signal.reason)
  })
/**
 * Shortens each ping to its screens, as in { home: [20, 0] }: seconds first, then visits.
 */
const screensOf = (pings: UsagePing[]) =>
  pings.map(({ screens }) =>
    Object.fromEntries(screens.map(({ screen, seconds, visits }) => [screen, [seconds, visits]])),
  )

test('screens are counted with their time, and what does not arrive goes with the next ping', async () => {
  const { router, open } = createScreens()
  await startTelemetry(router)
  await wait(20_500)
  await open('/projects/$projectId/video-workflow')
  await wait(10_500)
  await open('/settings')
  // The settings open 10.5 seconds after the second ping and bring no third one yet; their visit
  // waits for a later ping.
  expect(screensOf(service.state.usagePings)).toEqual([
    { home: [0, 1] },
    { home: [20, 0], projects_video_workflow: [0, 1] },
  ])

  // The heartbeats at 60, 120 and 180 seconds meet these three failures: no connection, a refusal
  // and no answer at all.
  service.answerNext('/server/telemetry/ping', () => Promise.reject(new TypeError('offline')))
  service.answerNext('/server/telemetry/ping', async () => new Response('', { status: 500 }))
  service.answerNext('/server/telemetry/ping', silence)
  // 20.5 + 10.5 = 31 seconds have passed, so this ends at 240 seconds, when the fourth heartbeat
  // is due.
  await wait(4 * MINUTE - 31_000)
  expect(service.state.usagePings).toHaveLength(3)
  const last = service.state.usagePings[2]
  // Home's 20 seconds arrived earlier, which leaves 240 - 20 = 220: 11 for the workflow and 209
  // for the settings. The half seconds are carried on, not lost.
  expect(screensOf(service.state.usagePings)[2]).toEqual({
    projects_video_workflow: [11, 0],
    settings: [209, 1],
  })
  expect(last).toMatchObject({ ...deviceInfo, usageDelta: 220, sessionSeconds: 240 })
})

test('time counts while the window is in front, and a long pause begins a new session', async () => {
  await startTelemetry(createScreens().router)
  await wait(30_000)
  focus(false)
  await wait(31 * MINUTE)
  // The heartbeat sends nothing while the user is not active, so the ping of the start is still
  // the only one.
  expect(service.state.usagePings).toHaveLength(1)
  focus(true)
  await wait(MINUTE)
  const [first, second] = service.state.usagePings
  expect(second?.sessionId).not.toBe(first?.sessionId)
  expect(second?.deviceId).toBe(first?.deviceId)
  // The 30 seconds from before the pause had not been sent; they come on top of the new session's
  // own seconds.
  expect(second?.usageDelta).toBe(30 + (second?.sessionSeconds ?? 0))
})

test('the hours that the computer slept are no use', async () => {
  await startTelemetry(createScreens().router)
  // Moves the clock by eight hours without firing timers, as sleep does; the heartbeat is still a
  // minute away.
  vi.setSystemTime(Date.now() + 480 * MINUTE)
  await wait(2 * MINUTE)
  // At most the two minutes of `wait` may count.
  expect(service.state.usagePings.at(-1)?.sessionSeconds).toBeLessThanOrEqual(120)
})

test.each([
  ['stopped before the host answers', 'start stop', 0],
  ['stopped and started again at once', 'start stop start', 1],
  ['started twice', 'start start', 1],
  ['stopped in between', 'start wait stop start wait start', 1],
  ['stopped at last', 'start wait stop start stop', 0],
])('%s, telemetry runs once or not at all', async (_, steps, running) => {
  const { router, listeners } = createScreens()
  const doStep = { start: () => startTelemetry(router), stop: stopTelemetry, wait: () => wait(1) }
  for (const step of steps.split(' ') as (keyof typeof doStep)[]) {
    const done = doStep[step]()
    // Starts and stops are not awaited, so that the next step comes while the device info is still
    // loading.
    if (step === 'wait') await done
  }
  await wait(MINUTE / 2) // then no request has a timer any more
  // A run holds one router listener and one timer, its heartbeat; two runs at once would show as
  // 2.
  expect([listeners.size, vi.getTimerCount()]).toEqual([running, running])
})

test('a window that closes tells what it breaks off', async () => {
  await startTelemetry(createScreens().router)
  trackFlowStart('voice', { chars: 9 })
  await wait(5000)
  // Forgets the requests of the start, so that only those of the closing window are counted.
  vi.mocked(fetch).mockClear()
  dispatchEvent(new Event('pagehide'))
  // One is the last ping, the other the event of the broken-off flow; without keepalive the
  // browser could cancel both with the page.
  expect(vi.mocked(fetch).mock.calls.map(([, request]) => request?.keepalive)).toEqual([true, true])
  await wait(0)
  expect(service.state.usagePings.at(-1)?.usageDelta).toBe(5)
  expect(service.state.telemetryEvents.at(-1)).toEqual({
    event: 'voice_abandoned',
    props: { seconds: 5, via: 'quit' },
    appVersion: '1.7.2',
  })
})

test('the application ends only after a slow service has the last words', async () => {
  await startTelemetry(createScreens().router)
  trackFlowStart('voice')
  await wait(5000)
  service.answerNext('/server/telemetry/event', async () => {
    // This timer is fake too, so the answer is still missing after 1900 ms and there after 2100.
    await new Promise((resolve) => setTimeout(resolve, 2000))
    return new Response('{}')
  })
  const done = vi.fn()
  quitting().then(done)
  await wait(1900)
  expect(done).not.toHaveBeenCalled()
  await wait(200)
  expect(done).toHaveBeenCalled()
})

test('after a sign-out nothing is sent, and what was counted goes with the next sign-in', async () => {
  const { router } = createScreens()
  await startTelemetry(router)
  trackFlowStart('title')
  await wait(20_000)
  // The token goes first, so the last words of stopTelemetry find none and are not sent.
  await clearSessionToken()
  vi.mocked(fetch).mockClear()
  stopTelemetry()
  expect(fetch).not.toHaveBeenCalled()

  await setSessionToken('secret')
  await startTelemetry(router)
  await wait(0)
  // The 20 seconds are from before the sign-out; the visit is the one that the new start counts.
  expect(screensOf(service.state.usagePings).at(-1)).toEqual({ home: [20, 1] })
})

test.each([
  [
    { posthogKey: 'k', posthogHost: 3 },
    { posthogKey: 'k', posthogHost: null },
  ],
  ['damaged', undefined],
  [null, undefined],
])('of the analytics settings %j the host gets %j', async (answer, passedOn) => {
  service.answerNext('/server/telemetry/config', async () => Response.json(answer))
  setRemoteConfig.mockClear()
  await syncTelemetryConfig()
  // A setting of the wrong type becomes null, whereas an answer that is no object never reaches
  // the host.
  const calls = passedOn ? [['analytics:set_remote_config', passedOn]] : []
  expect(setRemoteConfig.mock.calls).toEqual(calls)
})

test.each([
  ['/', 'home'],
  ['/projects/', 'projects'],
  ['/projects/$projectId/voice-workflow', 'projects_voice_workflow'],
  ['/TikTok.profiles', 'tiktok_profiles'],
])('the route %s is the screen "%s"', (route, screen) => {
  expect(screenNameFromRoute(route)).toBe(screen)
})
