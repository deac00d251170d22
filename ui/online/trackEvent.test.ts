/*
 * Checks that an event is sent only while someone is signed in, and that one whose request fails
 * is lost without disturbing the next.
 */
import { expect, test } from 'vitest'
import { signIn } from '../testing/signIn'
import { API_BASE } from './service'
import { clearSessionToken, setSessionToken } from './session'
import { trackEvent } from './trackEvent'

test('events are sent once someone is signed in, and a failure is nobody’s concern', async () => {
  const { state, answerNext } = await signIn()
  await clearSessionToken()
  trackEvent('tutorial_opened')
  // The event is dropped, not kept: it is missing from the list after the sign-in below.
  expect(fetch).not.toHaveBeenCalled()

  await setSessionToken('secret')
  answerNext('/server/telemetry/event', () => Promise.reject(new TypeError('offline')))
  trackEvent('lost')
  trackEvent('tutorial_opened', { workflow: 'video-workflow' }, true)
  // The calls above are not awaited, so the list is polled until the event has arrived.
  await expect
    .poll(() => state.telemetryEvents)
    .toEqual([{ event: 'tutorial_opened', props: { workflow: 'video-workflow' } }])
  expect(fetch).toHaveBeenLastCalledWith(
    `${API_BASE}/server/telemetry/event`,
    expect.objectContaining({
      headers: { Authorization: 'Bearer secret', 'Content-Type': 'application/json' },
      keepalive: true,
    }),
  )
})
