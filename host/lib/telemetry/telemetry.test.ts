/*
 * Runs the telemetry modules against a local HTTP server and a temporary folder, so that both what
 * is sent and what waits on disk can be examined. Reports made without a key go to the spool file,
 * and those made with one go to the server. Capturing returns before either has happened, so the
 * helpers poll until the expected number is there. The modules hold state between calls, which is
 * why the tests load them anew through start, after setting any environment they need.
 */
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import { createGunzip } from 'node:zlib'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { FfmpegError, IoError } from '../errors'

/**
 * The part of a sent event that the tests look at. Bodies are cast to it, so nothing checks their
 * shape at run time.
 */
interface Received {
  event: string
  timestamp: string
  properties: Record<string, unknown> & {
    $exception_list: [{ stacktrace: { frames: { filename: string; lineno: number }[] } }]
  }
}

/** Stands in for the analytics service. */
async function startCollector() {
  // Method and path of the requests, with repeats kept once, so a single entry proves that all
  // went to the same place.
  const paths = new Set<string>()
  const received: Received[] = []
  const server = createServer(async (request, response) => {
    // Bodies arrive gzipped and must be unpacked before they are parsed.
    const { batch } = (await json(request.pipe(createGunzip()))) as { batch: Received[] }
    paths.add(`${request.method} ${request.url}`)
    received.push(...batch)
    response.setHeader('Content-Type', 'application/json').end('{"results":{}}')
  })
  // Port 0 lets the system choose a free one, which is known only once the server listens, so the
  // address is put together after this.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    // close alone would wait for connections that the client keeps alive.
    server.closeAllConnections()
    server.close()
  })
  /** The latest report, once there are so many. */
  async function report(count: number) {
    // The number must be exact: a surplus report that is already here makes the wait run out and
    // the test fail.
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
  // Without this, import would return the modules already loaded, along with the key and the
  // reports that another test left in them.
  vi.resetModules()
  return { ...(await import('./telemetry')), ...(await import('./telemetryConfigCache')) }
}

/** The reports on disk, once there are so many. */
async function spooled(folder: string, count: number) {
  const read = async (): Promise<{ properties: { count: number }; at: string }[]> =>
    JSON.parse(await readFile(join(folder, 'telemetry-spool.json'), 'utf8'))
  // While the file is missing, read throws, which poll takes as a reason to try again.
  await expect.poll(read).toHaveLength(count)
  return read()
}
const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => from + index)

const info = vi.spyOn(console, 'info').mockReturnValue()
// Forgets the calls of the test before but leaves console.info silent.
beforeEach(() => info.mockClear())

test('keeps the newest reports until a key arrives, then sends them as replayed', async () => {
  const folder = await newFolder()
  const collector = await startCollector()
  const host = await start()
  await host.setTelemetrySpoolDir(folder)

  for (const count of numbers(1, 60)) host.captureError('probe_failed', 'bad', { count })
  const waiting = await spooled(folder, 50)
  // The spool holds 50, so of 60 reports the first ten are dropped and 11 to 60 stay in order.
  expect(waiting.map(({ properties }) => properties.count)).toEqual(numbers(11, 60))
  expect(info).toHaveBeenLastCalledWith(
    expect.stringContaining('[posthog] no key yet, spooled exception (50 waiting)'),
  )

  await host.setRemoteTelemetryConfig(folder, { posthogKey: 'phc_1', posthogHost: collector.host })
  await collector.report(50)
  await spooled(folder, 0)
  // Reports are compared by position, so this also proves that they were sent in the order of the
  // spool, each with the time it was made.
  for (const [index, { properties }] of collector.received.entries()) {
    expect(properties).toMatchObject({ replayed: true, occurred_at: waiting[index]?.at })
  }

  // Null settings stop the sending, so the next report lands in the spool, while the cached key
  // and host stay readable.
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
  const lastRun = numbers(1, 30).map((count) => ({ places: [], properties: { count } }))
  // An earlier version has kept it with its text.
  const textual = { kind: 'exception', message: '/home/an/phim', stack: '', properties: {} }
  await writeFile(join(folder, 'telemetry-spool.json'), JSON.stringify([...lastRun, textual]))
  const host = await start()
  for (const count of numbers(31, 55)) host.captureError('early', 'bad', { count })

  await host.setTelemetrySpoolDir(folder)
  const joined = await spooled(folder, 50)
  // 30 from disk and 25 from memory make 55, of which 6 to 55 are the newest 50. The entry with
  // text came last on disk, so had it been kept, an undefined would stand between 30 and 31.
  expect(joined.map(({ properties }) => properties.count)).toEqual(numbers(6, 55))
})

/** The host as it starts with a key, and what it sends to. */
async function startWithKey() {
  const collector = await startCollector()
  // Set before the modules load, so the values are there whether they are read on import or at the
  // start.
  vi.stubEnv('POSTHOG_KEY', 'phc_1')
  vi.stubEnv('POSTHOG_HOST', collector.host)
  onTestFinished(() => void vi.unstubAllEnvs())
  const host = await start()
  host.startTelemetry()
  return { collector, host }
}

test('sends at once with a key', async () => {
  const { collector, host } = await startWithKey()
  host.captureEvent('tiktok_upload_started', { job_id: 'a' })
  expect(await collector.report(1)).toMatchObject({
    event: 'tiktok_upload_started',
    properties: { job_id: 'a' },
  })

  host.captureError('probe_failed', 'bad', { input_ext: '.mov' })
  // The number is a total, so the event sent above counts as the first.
  const error = await collector.report(2)
  expect(error?.properties).toMatchObject({
    $exception_list: [{ type: 'Error', value: 'Error' }],
    error_code: 'Error',
    error_event: 'probe_failed',
    input_ext: '.mov',
  })
  expect(error?.properties).not.toHaveProperty('error_cause')

  expect([...collector.paths]).toEqual(['POST /i/v1/analytics/events'])
})

test('a report tells what failed and where, and nothing of the user', async () => {
  const { collector, host } = await startWithKey()
  const folder = join(homedir(), 'Khach hang Hoa')
  // The parent folder doesn't exist, so mkdir fails with ENOENT and gives a real system error with
  // the whole path in its message.
  const refused = await mkdir(join(folder, 'phim/a.mp4')).catch((error) => error)
  const failures = [
    new IoError({ cause: refused }),
    new FfmpegError({ message: `${folder}/a.mp4: Invalid data found when processing input` }),
    `${folder} is gone`,
  ]
  for (const failure of failures) {
    // Neither the title nor the odd extension may be sent, though .mov passed in the test above.
    host.captureError('project_create_failed', failure, { title: 'Khach', input_ext: '.Khach' })
  }
  // Covers a page address, a file URL with an encoded space, a Windows path and an address with a
  // key in its fragment.
  const stack = `Error: ${refused.message}
    at open (http://quorvane.localhost/assets/index-C1.js:1:25)
    at file:///C:/Users/Khach%20hang/app/dist/host/main.js:7:12
    at C:\\Users\\Khach\\host\\Quorvane\\node_modules\\@a\\b\\c.js:3:4
    at http://quorvane.localhost/start#key=Khach:1:2`
  host.captureRendererError({
    context: 'ui_failed',
    name: 'NativeCommandError',
    message: refused.message,
    stack,
    kind: 'NativeCommandError < IoError ENOENT',
    props: { source: folder },
  })

  await collector.report(4)
  const told = collector.received.map(({ properties }) => properties)
  expect(told).toMatchObject([
    {
      $exception_list: [{ type: 'IoError', value: 'IoError ENOENT < Error ENOENT' }],
      error_event: 'project_create_failed',
      problem: 'FILE_GONE',
    },
    { $exception_list: [{ type: 'FfmpegError' }], problem: 'DAMAGED' },
    { $exception_list: [{ type: 'Error' }] },
    { $exception_list: [{ type: 'NativeCommandError' }], error_cause: 'IoError ENOENT' },
  ])
  const places = told.map(({ $exception_list: [{ stacktrace }] }) =>
    stacktrace.frames.map(({ filename, lineno }) => `${filename}:${lineno}`),
  )
  expect(places[1]?.at(-1)).toMatch(/^host\/lib\/telemetry\/telemetry\.test\.ts:\d+$/)
  // Frames run from the outermost call to the innermost, the reverse of the stack's text. Paths
  // are cut to the part within the program, and the line with the key yields no frame.
  expect(places[3]).toEqual(['node_modules/@a/b/c.js:3', 'host/main.js:7', 'assets/index-C1.js:1'])
  const sent = JSON.stringify(collector.received)
  // Searches everything that was sent, not just the properties checked above, for the user's name,
  // the working folder and quoted source lines.
  for (const own of ['Khach', process.cwd(), 'context_line']) expect(sent).not.toContain(own)
})
