import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import type { Browser } from 'puppeteer-core'
import { NoBrowserError } from '../lib/errors'
import { removeIfPossible } from '../lib/files'
import { findBrowser, profileFolder } from './findBrowser'
import { launchBrowser } from './launchBrowser'
import type { HiddenPage, HiddenPages } from './Shell'

type OpenPage = Awaited<ReturnType<typeof openIn>>

/** Since the last page was closed. */
const LONGEST_IDLE_MS = 90_000

/** As long as Puppeteer waits for any other answer. Only a page that hangs takes it. */
const LONGEST_OPENING_MS = 180_000

const LONGEST_END_MS = 3000

/** The profile goes when the browser has ended, even if the host was killed and cannot see to it. */
const THEN_REMOVE_PROFILE = '"$@"; rm -rf -- "$0"'

/**
 * A second browser, without a window: in that of the application a new page would show. It starts
 * with the first page, in half a second, and stays for the next ones.
 */
export class HiddenBrowser implements HiddenPages {
  readonly #appDataDir: string
  readonly #origin: () => string
  #browser: Promise<Browser> | undefined
  #idle: NodeJS.Timeout | undefined
  readonly #inUse = new Set<symbol>()
  #spare: { path: string; page: OpenPage } | undefined

  /** `origin` answers where the page's own files are served. */
  constructor(appDataDir: string, origin: () => string) {
    this.#appDataDir = appDataDir
    this.#origin = origin
  }

  async open(path: string, size: { width: number; height: number }): Promise<HiddenPage> {
    const use = Symbol(path)
    this.#inUse.add(use)
    clearTimeout(this.#idle)
    this.#browser ??= this.#start()
    try {
      const browser = await this.#browser
      const page =
        this.#takeSpare(path, browser) ?? (await openIn(browser, this.#origin() + path, size))
      return {
        ...page,
        putBack: () => {
          this.#endUse(use)
          void this.#spare?.page.close()
          this.#spare = { path, page }
        },
        close: () => {
          this.#endUse(use)
          return page.close()
        },
      }
    } catch (error) {
      this.#endUse(use)
      if (this.#inUse.size === 0) void this.stop() // it may hang, and the next page gets a new one
      throw error
    }
  }

  #takeSpare(path: string, browser: Browser) {
    if (this.#spare?.path !== path) return
    const { page } = this.#spare
    this.#spare = undefined
    return page.isOpenIn(browser) ? page : undefined
  }

  #endUse(use: symbol) {
    this.#inUse.delete(use)
    if (this.#inUse.size > 0) return
    clearTimeout(this.#idle)
    this.#idle = setTimeout(() => this.stop(), LONGEST_IDLE_MS).unref()
  }

  async stop() {
    clearTimeout(this.#idle)
    const browser = this.#browser?.catch(() => {})
    this.#browser = undefined // a page that is asked for meanwhile gets a new one
    const running = await browser
    if (!running) return
    const ended = running.close().catch(() => {})
    const late = setTimeout(() => killGroup(running), LONGEST_END_MS)
    await ended
    clearTimeout(late)
  }

  #start() {
    const started = launchHidden(this.#appDataDir).then(closeCrashedPages)
    const forget = () => {
      if (this.#browser === started) this.#browser = undefined
    }
    started.then((browser) => browser.once('disconnected', forget), forget)
    return started
  }
}

async function openIn(browser: Browser, address: string, size: { width: number; height: number }) {
  // Only the page in front of a window is drawn, and only while somebody seems to look at it.
  const page = await browser.newPage({ type: 'window' })
  try {
    await page.emulateFocusedPage(true)
    const session = await page.createCDPSession()
    await page.setViewport({ ...size, deviceScaleFactor: 1 })
    await session.send('Emulation.setDefaultBackgroundColorOverride', {
      color: { r: 0, g: 0, b: 0, a: 0 },
    })
    await page.goto(address, { timeout: LONGEST_OPENING_MS })
    return {
      evaluate: (script: string) => page.evaluate(script),
      async takePicture() {
        const { data } = await session.send('Page.captureScreenshot', { optimizeForSpeed: true })
        return Buffer.from(data, 'base64')
      },
      // One whose browser was killed doesn't know that it is closed.
      isOpenIn: (present: Browser) => present === browser && !page.isClosed(),
      close: () => page.close().catch(() => {}),
    }
  } catch (error) {
    await page.close().catch(() => {})
    throw error
  }
}

/** A page that has crashed never answers, and Puppeteer doesn't hear of one that was just opening. */
async function closeCrashedPages(browser: Browser) {
  const session = await browser.target().createCDPSession()
  session.on('Target.targetCrashed', ({ targetId }) => {
    session.send('Target.closeTarget', { targetId }).catch(() => {})
  })
  await session.send('Target.setDiscoverTargets', { discover: true })
  return browser
}

/** One that hangs doesn't end by itself. Its first process is only the shell that started it. */
function killGroup(browser: Browser) {
  const { pid } = browser.process() ?? {}
  try {
    if (pid) process.kill(process.platform === 'win32' ? pid : -pid, 'SIGKILL')
  } catch {} // it has just ended
}

async function launchHidden(appDataDir: string) {
  const program = findBrowser()
  if (!program) throw new NoBrowserError()
  const profile = profileFolder(program, appDataDir)
  const crashDir = join(profile, 'crashes')
  const profiles = `${profile}-hidden`
  await removeIfPossible(profiles) // one that was left after all
  const profileDir = join(profiles, randomUUID())
  const launch = (...command: [string, ...string[]]) =>
    launchBrowser(command, crashDir, ['--headless', `--user-data-dir=${profileDir}`])
  if (process.platform !== 'win32') {
    return launch('/bin/sh', '-c', THEN_REMOVE_PROFILE, profileDir, program)
  }
  const browser = await launch(program)
  browser.process()?.once('exit', () => removeIfPossible(profileDir))
  return browser
}
