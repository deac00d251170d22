/*
 * Starts real browsers through `launchBrowser` and checks how they behave when killed, on the
 * network and after a crash. Every test gets a fresh folder in `profile`, which `launch` hands to
 * the browser as its user data and `isOnDisk` reads from outside. The tests end the browser with
 * the `kill` that `launch` returns, so nothing is closed in an orderly way.
 */
import { once } from 'node:events'
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { findBrowser } from './findBrowser'
import { launchBrowser } from './launchBrowser'

let profile: string
beforeEach(async ({ skip }) => {
  skip(!findBrowser(), 'There is no browser here.')
  profile = await mkdtemp(join(tmpdir(), 'quorvane-browser-'))
  // Files may still be written or held for a moment after a kill; `rm` tries again on errors such
  // as ENOTEMPTY and EBUSY.
  return () => rm(profile, { recursive: true, maxRetries: 5 })
})

async function launch(...more: string[]) {
  const switches = ['--headless', `--user-data-dir=${profile}`, ...more]
  // The empty string only satisfies the type, since `beforeEach` skips the test where no browser
  // is found.
  const browser = await launchBrowser([findBrowser() ?? ''], join(profile, 'crashes'), switches)
  const program = browser.process()
  if (!program) throw new Error('The browser has no process.')
  const kill = async () => {
    program.kill('SIGKILL')
    // Comes once the process has ended and its pipes are closed, with the exit code and the
    // signal: null and SIGKILL here.
    return once(program, 'close')
  }
  return { browser, program, kill }
}

test.runIf(process.platform !== 'win32')('a frozen browser can be killed', async () => {
  const { browser, program, kill } = await launch()
  program.kill('SIGSTOP')
  browser.version().catch(() => {}) // is never read, so the pipe breaks instead of ending
  await browser.disconnect()
  expect(await kill()).toEqual([null, 'SIGKILL'])
})

test('the browser asks nobody on the network by itself, and writes into its profile alone', async () => {
  // A set keeps the order of first insertion, so repeated requests to one host don't disturb the
  // comparison below.
  const asked = new Set<string>()
  const proxy = createServer((request, response) => {
    asked.add(new URL(request.url ?? '').host)
    response.setHeader('Content-Type', 'text/html').end('<input>')
  })
  // HTTPS reaches a proxy as CONNECT with host and port, so even a refused attempt of the
  // browser's own would show up in `asked`.
  proxy.on('connect', ({ url = '' }, socket) => {
    asked.add(url)
    socket.end()
  })
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve))
  const home = await mkdtemp(join(tmpdir(), 'quorvane-home-'))
  // Has to come before the launch, which copies `process.env` for the browser.
  vi.stubEnv('HOME', home)
  vi.stubEnv('XDG_CONFIG_HOME', undefined)
  const { port } = proxy.address() as AddressInfo
  const { browser, kill } = await launch(`--proxy-server=127.0.0.1:${port}`)
  onTestFinished(async () => {
    vi.unstubAllEnvs()
    await kill()
    proxy.close()
    await rm(home, { recursive: true })
  })

  const page = await browser.newPage()
  for (const host of ['one.test', 'two.test']) {
    await page.goto(`http://${host}/`)
    await page.type('input', 'Hoa')
  }
  expect([...asked]).toEqual(['one.test', 'two.test'])
  expect(await readdir(home)).not.toContain('.config')
})

/**
 * Searches the raw bytes of the database's files. It rejects while the folder doesn't exist yet,
 * which `expect.poll` takes as a reason to try again.
 */
async function isOnDisk(text: string) {
  const folder = join(profile, 'Default/Local Storage/leveldb')
  const files = (await readdir(folder)).map((name) => readFile(join(folder, name)))
  return (await Promise.all(files)).some((content) => content.includes(text))
}

test('what a page has stored is still there after a crash', async () => {
  const open = async () => {
    const { browser, kill } = await launch()
    const page = await browser.newPage()
    // `about:blank` has no storage, so this file serves as the page; its address is the same for
    // both browsers, and so is what they find stored.
    await page.goto(import.meta.url)
    return { page, kill }
  }
  const { page, kill } = await open()
  // After so much text, the browser by itself would keep the next change to itself for long.
  await page.evaluate(() => localStorage.setItem('draft', 'written'.padEnd(3e6)))
  // The long text has to be written out first, so that `work` is a later change that needs a flush
  // of its own.
  await expect.poll(() => isOnDisk('written')).toBe(true)
  await page.evaluate(() => localStorage.setItem('work', 'done'))
  await expect.poll(() => isOnDisk('done')).toBe(true)
  await kill()

  const next = await open()
  expect(await next.page.evaluate(() => localStorage.getItem('work'))).toBe('done')
  await next.kill()
})
