/*
 * Starts the real service on a state in memory and sends it reports, once through the
 * application's own telemetry and once as raw requests. The first way shows what is kept and what
 * is dropped, the second which bodies are refused.
 */
import { gzipSync } from 'node:zlib'
import { expect, onTestFinished, test, vi } from 'vitest'
import { captureError, setPostHogConfig } from '../host/lib/telemetry/telemetry'
import { startService } from './service'
import { signedInState } from './signedInState'
import { newAccount, type ServiceState } from './state'

/** The service with a signed-in user; `kept` answers what it has written last. */
async function start() {
  // As a version without reports has kept it.
  const { reports: _, ...earlier } = signedInState(newAccount('Lan'), 'secret')
  // Stands for the file: the service reads it at the start and overwrites it with each change.
  let kept = JSON.stringify(earlier)
  const write = async (_: string, text: string) => {
    kept = text
  }
  const service = await startService({
    resourcesDir: '.',
    publishedDir: '.',
    kept: { folder: '.', port: 0, read: async () => kept, write },
  })
  onTestFinished(() => service.stop())
  return { address: service.address, kept: (): ServiceState => JSON.parse(kept) }
}

test('what the application reports to the address that it is given is kept, but for pictures', async () => {
  const warn = vi.spyOn(console, 'warn')
  const { address, kept } = await start()
  const headers = { Authorization: 'Bearer secret' }
  const response = await fetch(`${address}/server/telemetry/config`, { headers })
  const { posthogKey, posthogHost } = await response.json()
  setPostHogConfig(posthogKey, posthogHost)
  // The telemetry settings outlive a test, so they are taken back.
  onTestFinished(() => setPostHogConfig(null, null))

  // One more than the 50 that are kept. The last two carry a picture far beyond the 20,000
  // characters allowed for properties, so whichever comes last shows that it is dropped.
  for (let count = 1; count <= 51; count++) {
    const picture = count > 49 && { failure_screenshot: 'x'.repeat(800_000) }
    captureError('probe_failed', new Error(`${count}`), { ...picture })
  }
  await expect.poll(() => kept().reports?.length).toBe(50)
  expect(kept().reports.at(-1)).toMatchObject({
    event: '$exception',
    timestamp: expect.stringMatching(/^\d{4}-/),
    properties: { error_event: 'probe_failed', $exception_list: [{ type: 'Error' }] },
  })
  expect(JSON.stringify(kept().reports)).not.toContain('xxx')
  expect(warn).not.toHaveBeenCalled() // the sender has understood the answers
})

// The last body is tiny when packed. Its length is counted while unpacking, which stops beyond
// 12,000,000 characters.
test.each([
  ['nothing', '', 400],
  ['no JSON', 'text', 400],
  ['another form', '{"batch":[{"event":1}]}', 400],
  ['a bomb', ' '.repeat(20_000_000), 413],
])('%s is refused', async (_, text, status) => {
  const { address } = await start()
  // No token is sent, as reports are taken before the router asks for a session.
  const answer = await fetch(`${address}/reports/i/v1/analytics/events`, {
    method: 'POST',
    headers: { 'Content-Encoding': 'gzip' },
    body: gzipSync(text),
  })
  expect(answer.status).toBe(status)
})
