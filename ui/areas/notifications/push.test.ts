/*
 * Follows push registration through a session: the retries, the sign-out and the payload of a
 * click. The host's push calls are mocks, the service's answers are queued per path, and fake
 * timers let minutes of waiting pass at once. Sign-in before and sign-out after each test keep the
 * token that the push module remembers from reaching the next test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PushConfig } from '../../../common/notifications'
import { signOut } from '../../online/account'
import { setSessionToken } from '../../online/session'
import { signIn } from '../../testing/signIn'
import { parsePushPayload, registerPush, registerPushWithRetry, unregisterPush } from './push'

const config = { apiKey: 'a', appId: 'b', projectId: 'c', messagingSenderId: 'd', vapidKey: 'e' }
const CONFIG = '/server/notifications/push-config'
const REGISTRATION = '/server/push/token'

let service: Awaited<ReturnType<typeof signIn>>
/**
 * What arrived at the registration path: when, how, for which device and in whose session.
 */
let registrations: { at: number; method: string; token: string; session: string | null }[]
const registration = (method: string) => ({ method, token: 'device', session: 'Bearer secret' })
/**
 * Stands in for the host's receiver, which starts at once and yields a device token unless a test
 * says otherwise.
 */
const push = {
  start: vi.fn(async (_: PushConfig): Promise<string | null> => 'device'),
  stop: vi.fn(async () => {}),
}

beforeEach(async () => {
  // Before the sign-in and the registration, so that their waits run on the fake clock.
  vi.useFakeTimers()
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  vi.clearAllMocks()
  vi.stubGlobal('api', { push })
  service = await signIn()
  registrations = []
})
afterEach(async () => {
  // Ends the session while the timers are still fake, which also stops retries that are pending.
  await signOut(unregisterPush)
  vi.useRealTimers()
})

/** Answers the next requests for a registration with these statuses, and notes them. */
function answerRegistrations(...statuses: number[]) {
  // One queued answer for each status, used up in order.
  for (const status of statuses) {
    service.answerNext(REGISTRATION, async (request) => {
      const { token } = await request.json()
      const session = request.headers.get('Authorization')
      registrations.push({ at: Date.now(), method: request.method, token, session })
      return new Response('{}', { status })
    })
  }
}

test('tries again after 5, 20 and 60 seconds, and takes the registration back at sign-out', async () => {
  // Three failures, a success, and one answer left for the removal.
  answerRegistrations(500, 500, 500, 200, 200)
  const start = Date.now()
  registerPushWithRetry()
  await vi.advanceTimersByTimeAsync(200_000)
  await signOut(unregisterPush)
  await vi.advanceTimersByTimeAsync(0)
  // The waits add up: 0, then 5000, then 5000 + 20,000 = 25,000, then 25,000 + 60,000 = 85,000 ms.
  // The removal comes at 200,000, when the session ends.
  expect(registrations.map(({ at, ...request }) => [at - start, request])).toEqual([
    ...[0, 5000, 25_000, 85_000].map((at) => [at, registration('POST')]),
    [200_000, registration('DELETE')],
  ])
  expect(push.stop).toHaveBeenCalledTimes(1)
})

test.each([null, { ...config, vapidKey: null }])(
  'a service without push (%j) is asked once, and no receiver starts',
  async (answer) => {
    service.answerNext(CONFIG, () => Response.json(answer))
    // True means that there is nothing to retry, not that a registration was made. One missing key
    // counts like no settings at all.
    expect(await registerPush()).toBe(true)
    expect(push.start).not.toHaveBeenCalled()
  },
)

test.each<[string, () => void]>([
  ['between two attempts', () => push.start.mockResolvedValueOnce(null)],
  [
    'while the settings are on their way',
    () => {
      // Answers after 10 ms, whereas the sign-out comes at 5 ms, in the middle of the wait.
      const late = () =>
        new Promise<Response>((resolve) => setTimeout(resolve, 10, Response.json(config)))
      service.answerNext(CONFIG, late)
    },
  ],
  [
    'while the receiver starts',
    () =>
      push.start.mockImplementationOnce(
        () => new Promise((resolve) => setTimeout(resolve, 10, 'device')),
      ),
  ],
])('who signs out %s is not registered any more, in nobody’s name', async (_, prepare) => {
  prepare()
  // Queued so that a registration sent by mistake would be answered and noted instead of failing
  // unseen.
  answerRegistrations(200, 200)
  registerPushWithRetry()
  await vi.advanceTimersByTimeAsync(5)
  // In some cases the receiver has been asked to start by now, so the test compares with this
  // number and not with zero.
  const startsBefore = push.start.mock.calls.length
  await signOut(unregisterPush)
  // With a new session in place, a leftover attempt would go out in the next user's name. 100
  // seconds is longer than all the waits together.
  await setSessionToken('of the next user')
  service.answerNext(CONFIG, () => Response.json(config))
  await vi.advanceTimersByTimeAsync(100_000)
  expect(push.start).toHaveBeenCalledTimes(startsBefore)
  expect(registrations).toEqual([])
})

test.each([
  [
    { notificationId: 'a', link: '/settings' },
    { notificationId: 'a', link: '/settings' },
  ],
  [
    { notificationId: 5, link: {} },
    { notificationId: null, link: null },
  ],
  [null, { notificationId: null, link: null }],
  ['text', { notificationId: null, link: null }],
])('of a clicked notification %j it reads %j', (payload, read) => {
  expect(parsePushPayload(payload)).toEqual(read)
})
