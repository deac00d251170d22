import { expect, test, vi } from 'vitest'
import { setSessionToken } from './session'
import { trackEvent } from './trackEvent'

test('events are sent once someone is signed in, and a failure is nobody’s concern', async () => {
  vi.stubGlobal('api', { secrets: { save: async () => {} } })
  const fetch = vi.fn(() => Promise.reject(new TypeError('offline')))
  vi.stubGlobal('fetch', fetch)
  trackEvent('tutorial_opened')
  expect(fetch).not.toHaveBeenCalled()

  await setSessionToken('secret')
  trackEvent('tutorial_opened', { workflow: 'video-workflow' }, true)
  expect(fetch).toHaveBeenCalledWith('/server/telemetry/event', {
    method: 'POST',
    headers: { Authorization: 'Bearer secret', 'Content-Type': 'application/json' },
    body: '{"event":"tutorial_opened","props":{"workflow":"video-workflow"}}',
    keepalive: true,
  })
})
