/*
 * Runs HiddenBrowser against the browser installed on this computer: pages side by side, pages put
 * back, crashes, hangs and idle time. Each test gets a temporary folder and an instance that
 * starts its browser with the first page; the teardown stops the browser before the folder goes.
 * Signals to the processes bring about crashes and hangs, and fake timers let minutes pass at
 * once. What needs such signals or the list of processes is skipped on Windows.
 */
import { execFileSync, spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { decode } from 'fast-png'
import { beforeEach, expect, test, vi } from 'vitest'
import { findBrowser } from './findBrowser'
import { HiddenBrowser } from './HiddenBrowser'

let folder: string
let appDataDir: string
let pages: HiddenBrowser
beforeEach(async ({ skip }) => {
  skip(!findBrowser(), 'There is no browser here.')
  folder = await mkdtemp(join(tmpdir(), 'quorvane-hidden-'))
  // The path reaches the shell that removes the profile, so its space, quotes and accents would
  // show an argument that gets split or unquoted there.
  appDataDir = join(folder, "dữ liệu 'của tôi'")
  // With this origin, the path given to open() is itself the HTML of the page.
  pages = new HiddenBrowser(appDataDir, () => 'data:text/html,')
  return async () => {
    await pages.stop()
    await rm(folder, { recursive: true })
  }
})

const isPosix = process.platform !== 'win32'

/** The folder of its profile tells the browser's processes apart. */
const browserRuns = () => spawnSync('pgrep', ['-f', `user-data-dir=${folder}`]).status === 0

const signalAll = (signal: 'KILL' | 'STOP') =>
  execFileSync('pkill', [`-${signal}`, '-f', `user-data-dir=${folder}`])

const profiles = () => readdir(join(appDataDir, 'browser-hidden'))

test('pages side by side are all drawn, in their size, and clear where nothing is', async () => {
  const red = '<body style="margin:0"><p style="margin:0;width:20px;height:20px;background:red">'
  const widths = [40, 60, 1080]
  const opened = await Promise.all(widths.map((width) => pages.open(red, { width, height: 100 })))
  const pictures = opened.map(async (page) => {
    await page.evaluate('new Promise(requestAnimationFrame)') // never comes in a page behind others
    const { width, height, data } = decode(await page.takePicture())
    return [width, height, ...data.slice(0, 4), ...data.slice(-4)]
  })
  // The first pixel, 255, 0, 0, 255, is the opaque red of the 20 by 20 square; the last, in the
  // far corner, is 0, 0, 0, 0, as nothing is drawn there.
  expect(await Promise.all(pictures)).toEqual(
    widths.map((width) => [width, 100, 255, 0, 0, 255, 0, 0, 0, 0]),
  )
})

test('a page that is slow to open, hangs or crashes leaves the others alone', async () => {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const asked = async (): Promise<ServerResponse> => (await once(server, 'request'))[1]
  pages = new HiddenBrowser(appDataDir, () => '')
  const open = (address: string) => pages.open(address, { width: 10, height: 10 })
  const openSlow = () => open(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  try {
    // Remains in use to the end: a failed opening stops the browser only when no page is in use.
    const other = await open('data:text/html,')
    const slow = openSlow()
    const answer = await asked()
    // The request has arrived, so the limit of 180 seconds is running; 170 stay below it, while
    // the full 180 further down make the opening fail.
    vi.advanceTimersByTime(170_000)
    answer.end()
    await (await slow).close()

    const hanging = expect(openSlow()).rejects.toThrow()
    await asked()
    vi.advanceTimersByTime(180_000)
    await hanging
    await expect(open('chrome://crash')).rejects.toThrow()
    expect(await other.evaluate('1 + 1')).toBe(2)
  } finally {
    vi.useRealTimers()
    server.close().closeAllConnections()
  }
})

test.runIf(isPosix)('a browser that crashed is started anew, and none is left behind', async () => {
  const page = await pages.open('', { width: 10, height: 10 })
  const answer = page.evaluate('new Promise(() => {})')
  signalAll('KILL')
  await expect(answer).rejects.toThrow()

  const next = await pages.open('', { width: 10, height: 10 })
  expect(await next.evaluate('1 + 1')).toBe(2)
  await pages.stop()
  expect(browserRuns()).toBe(false)
  expect(await profiles()).toEqual([])
})

test('a page that is put back serves whoever opens the same next, as long as it is there', async () => {
  // The mark lives in the page itself: a new page answers undefined, and one that was put back and
  // is handed out again answers 1.
  const openMarked = async (path: string) => {
    const page = await pages.open(path, { width: 10, height: 10 })
    const mark = await page.evaluate('globalThis.mark')
    await page.evaluate('mark = 1')
    page.putBack()
    return mark
  }
  expect(await openMarked('first')).toBe(undefined)
  expect(await openMarked('first')).toBe(1)
  expect(await openMarked('second')).toBe(undefined)
  await pages.stop()
  // The page put back belongs to the browser that was stopped, so it is refused although the path
  // fits.
  expect(await openMarked('second')).toBe(undefined)
})

test.runIf(isPosix)('a page that is put back in a browser that crashed serves nobody', async () => {
  const page = await pages.open('', { width: 10, height: 10 })
  const answer = page.evaluate('new Promise(() => {})')
  page.putBack()
  signalAll('KILL')
  await expect(answer).rejects.toThrow()
  const next = await pages.open('', { width: 10, height: 10 })
  expect(await next.evaluate('1 + 1')).toBe(2)
})

test.runIf(isPosix)('a browser that hangs ends too', async () => {
  await pages.open('', { width: 10, height: 10 })
  // Suspended processes can't answer the request to close; after 3 seconds stop() kills their
  // group.
  signalAll('STOP')
  await pages.stop()
  await expect.poll(browserRuns).toBe(false)
})

test.runIf(isPosix)('a browser that nobody needs any more ends', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  try {
    await (await pages.open('', { width: 10, height: 10 })).close()
    expect(browserRuns()).toBe(true)
    // Past the 90 seconds that an unused browser stays.
    vi.advanceTimersByTime(120_000)
  } finally {
    vi.useRealTimers()
  }
  await expect.poll(browserRuns).toBe(false)
  await expect.poll(profiles).toEqual([])
})

test.runIf(isPosix)('the browser and its profile go with a host that is killed', async () => {
  const program = join(import.meta.dirname, '../../dist/fixtures/killedHost.fixture.mjs')
  const host = spawn(process.execPath, [program, appDataDir], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  await once(host.stdout, 'data')
  expect(browserRuns()).toBe(true)
  expect(await profiles()).not.toEqual([])
  // The host gets no chance to clean up; the shell that started the browser removes the profile
  // once the browser ends.
  host.kill('SIGKILL')
  await expect.poll(browserRuns).toBe(false)
  await expect.poll(profiles).toEqual([])
})
