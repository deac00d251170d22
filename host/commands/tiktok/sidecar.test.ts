/*
 * Runs `startSidecar` against small Node programs in place of the real sidecar, to check how
 * answers, events and a sudden end reach the caller.
 */
import { expect, onTestFinished, test } from 'vitest'
import { startSidecar } from './sidecar'

/** A sidecar that runs these lines; `line` is what the host says. */
function sidecarOf(onLine: string) {
  // `onLine` runs for each request. The answers can name id 1 because a new sidecar numbers its
  // calls from 1.
  const script = `
    const say = (message) => process.stdout.write(JSON.stringify(message) + '\\n')
    require('readline').createInterface(process.stdin).on('line', (line) => { ${onLine} })`
  const sidecar = startSidecar({ command: process.execPath, args: ['-e', script] }, {})
  onTestFinished(sidecar.kill)
  return sidecar
}

test('hears what the sidecar says last, whatever signs are in it', async () => {
  // U+2028 may stand unescaped in JSON, so a reader that took it for a line break would cut the
  // message in two. The line without JSON, the empty one and the `\r` must do no harm either.
  const { call, listen } = sidecarOf(`
    const text = 'Áo dài\\u2028'
    say({ event: 'ledger', params: { jobId: text, phase: 'completed' } })
    process.stdout.write('no JSON\\n\\n' + JSON.stringify({ id: 1, ok: true, result: text }) + '\\r\\n')
    process.exit()`)
  const events: unknown[] = []
  listen((event) => events.push(event))
  expect(await call('login')).toBe('Áo dài\u2028')
  // The event left out `postUrl`, and the check fills in null.
  const params = { jobId: 'Áo dài\u2028', phase: 'completed', postUrl: null }
  expect(events).toEqual([{ event: 'ledger', params }])
})

test.each([
  [
    'refuses',
    `say({ id: 1, ok: false, error: { name: 'TikTokRateLimited' } })`,
    'TikTokRateLimited',
  ],
  ['says only in words that it went well', `say({ id: 1, ok: 'true' })`, 'TikTokSidecarError'],
  ['ends', 'process.exit()', 'TikTokBrowserClosed'],
])('a question fails when the sidecar %s', async (_how, onLine, name) => {
  const { call } = sidecarOf(onLine)
  await expect(call('verify')).rejects.toMatchObject({ name })
})

test('a sidecar that is missing answers nothing, and closes at once', async () => {
  const sidecar = startSidecar({ command: '/no/such/program', args: [] }, {})
  await expect(sidecar.call('login')).rejects.toMatchObject({ name: 'TikTokBrowserClosed' })
  // Must return without waiting out the time limit, since the end was already reported when the
  // program failed to start.
  await sidecar.close()
})
