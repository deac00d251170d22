import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import { createGunzip } from 'node:zlib'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

interface Received {
  event: string
  timestamp: string
  properties: Record<string, unknown>
}

/** Stands in for the analytics service. */
async function startCollector() {
  const paths = new Set<string>()
  const received: Received[] = []
  const server = createServer(async (request, response) => {
    const { batch } = (await json(request.pipe(createGunzip()))) as { batch: Received[] }
    paths.add(`${request.method} ${request.url}`)
    received.push(...batch)
    response.setHeader('Content-Type', 'application/json').end('{"results":{}}')
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  /** The latest report, once there are so many. */
  async function report(count: number) {
    await expect.poll(() => received).toHaveLength(count)
    return received.at(-1)
  }
  const host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  return { host, paths, received, report }
}

async function newFolder() {
  const folder = await mkdtemp(join(tmpdir(), 'telemetry-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  return folder
}

/** The modules as a newly started host has them. */
async function start() {
  vi.resetModules()
  return { ...(await import('./telemetry')), ...(await import('./telemetryConfigCache')) }
}

/** The reports on disk, once there are so many. */
async function spooled(folder: string, count: number) {
  const read = async (): Promise<{ message: string; at: string }[]> =>
    JSON.parse(await readFile(join(folder, 'telemetry-spool.json'), 'utf8'))
  await expect.poll(read).toHaveLength(count)
  return read()
}
const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => String(from + index))

const info = vi.spyOn(console, 'info').mockReturnValue()
beforeEach(() => info.mockClear())

test('keeps the newest reports until a key arrives, then sends them as replayed', async () => {
  const folder = await newFolder()
  const collector = await startCollector()
  const host = await start()
  await host.setTelemetrySpoolDir(folder)

  for (const message of numbers(1, 60)) {
    host.captureError('probe_failed', message, { failure_screenshot: 'data:' })
  }
  const waiting = await spooled(folder, 50)
  expect(waiting.map((entry) => entry.message)).toEqual(numbers(11, 60))
  expect(info).toHaveBeenLastCalledWith(
    expect.stringContaining('[posthog] no key yet, spooled exception (50 waiting)'),
  )

  await host.setRemoteTelemetryConfig(folder, { posthogKey: 'phc_1', posthogHost: collector.host })
  await collector.report(50)
  await spooled(folder, 0)
  for (const [index, { properties }] of collector.received.entries()) {
    expect(properties).toMatchObject({ replayed: true, occurred_at: waiting[index]?.at })
    expect(properties).not.toHaveProperty('failure_screenshot')
  }

  await host.setRemoteTelemetryConfig(folder, { posthogKey: null, posthogHost: null })
  host.captureError('probe_failed', 'after sign-out')
  await spooled(folder, 1)
  expect(await host.readCachedTelemetryConfig(folder)).toEqual({
    key: 'phc_1',
    host: collector.host,
  })
})

test('joins the reports of the last run and those made before the folder was known', async () => {
  const folder = await newFolder()
  const lastRun = numbers(1, 30).map((message) => ({ kind: 'exception', message, properties: {} }))
  await writeFile(join(folder, 'telemetry-spool.json'), JSON.stringify(lastRun))
  const host = await start()
  for (const message of numbers(31, 55)) host.captureError('early', message)

  await host.setTelemetrySpoolDir(folder)
  const joined = await spooled(folder, 50)
  expect(joined.map((entry) => entry.message)).toEqual(numbers(6, 55))
})

test('sends at once with a key, and nothing that was not asked for', async () => {
  const collector = await startCollector()
  vi.stubEnv('POSTHOG_KEY', 'phc_1')
  vi.stubEnv('POSTHOG_HOST', collector.host)
  onTestFinished(() => void vi.unstubAllEnvs())
  const host = await start()
  host.startTelemetry()

  host.captureEvent('tiktok_upload_started', { job_id: 'a' })
  expect(await collector.report(1)).toMatchObject({
    event: 'tiktok_upload_started',
    properties: { job_id: 'a' },
  })

  host.captureError('probe_failed', 'bad', { input_ext: '.mov' })
  const error = await collector.report(2)
  expect(error?.properties).toMatchObject({
    $exception_list: [{ type: 'Error', value: 'bad' }],
    error_code: 'Error',
    error_event: 'probe_failed',
    input_ext: '.mov',
  })
  expect(error?.properties).not.toHaveProperty('error_cause')

  host.captureRendererError({ context: 'ui_failed', name: 'NonError', message: 'worse' })
  expect((await collector.report(3))?.properties).toMatchObject({
    $exception_list: [{ type: 'NonError', value: 'worse', stacktrace: { frames: [] } }],
    error_event: 'ui_failed',
  })

  expect(JSON.stringify(collector.received)).not.toContain('context_line')
  expect([...collector.paths]).toEqual(['POST /i/v1/analytics/events'])
})
