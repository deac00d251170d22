import { once } from 'node:events'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import type { Browser, BrowserContext, CDPSession, Page, Permission } from 'puppeteer-core'
import { LINK_SCHEME } from '../../common/product'
import { log } from '../lib/log'
import { WINDOW_ORIGIN } from './LoopbackServer'
import { launchBrowser } from './launchBrowser'
import { FIRST_SIGHT, PageLoading } from './PageLoading'
import { prepareProfile } from './prepareProfile'

interface Options {
  program: string
  profileDir: string
  /** The page's address, with the key of this run. */
  address: string
  port: number
  headless: boolean
  devtoolsPort?: number
  /** Chooses whether a closed window may go, or is only hidden. */
  mayClose: () => boolean
  /** Receives the links of the application's scheme that a page of the web opens. */
  onLink: (link: string) => void
}

const LONGEST_WAIT_FOR_MANAGER_MS = 500

const MINIMUM = { width: 960, height: 600 }

/** The application's window: a browser without its own controls, driven over a pipe. */
export class BrowserWindow {
  readonly #options: Options
  readonly #loading: PageLoading
  #browser: Browser | undefined
  #page: Page | undefined
  #session: CDPSession | undefined
  #web: BrowserContext | undefined
  #opening: Promise<void> | undefined
  #hasFrame = false

  constructor(options: Options) {
    this.#options = options
    this.#loading = new PageLoading(options.address)
  }

  /** Opens the window, or brings an open one forward. */
  async show() {
    if (!this.#page) {
      this.#opening ??= this.#open().finally(() => {
        this.#opening = undefined
      })
      return this.#opening
    }
    // As large as it was: a maximized window remembers it.
    if ((await this.#state()) === 'minimized') await this.#setState('normal')
    await this.#page.bringToFront()
    await this.#loading.loadIfGivenUp()
  }

  async hide() {
    // The browser refuses to minimize a window in full screen.
    if ((await this.#state()) === 'fullscreen') await this.#setState('normal')
    await this.#setState('minimized')
  }

  async toggleMaximize() {
    await this.#setState((await this.isMaximized()) ? 'normal' : 'maximized')
  }

  /** The desktop draws a frame with a title and buttons around the window. */
  get hasFrame() {
    return this.#hasFrame
  }

  async isMaximized() {
    return (await this.#state()) === 'maximized'
  }

  /** The paths of the files that the page laid out under this number. */
  async filePaths(request: number): Promise<string[] | null> {
    const files = await this.#session?.send('Runtime.evaluate', {
      expression: `globalThis.filesToLocate?.get(${Number(request)})`,
    })
    const objectId = files?.result.objectId
    if (!objectId || !this.#session) return null
    const { result } = await this.#session.send('Runtime.getProperties', {
      objectId,
      ownProperties: true,
    })
    const entries = result.filter(({ name }) => /^\d+$/.test(name))
    const paths = entries.map(async ({ value }) => {
      const info = await this.#session?.send('DOM.getFileInfo', { objectId: value?.objectId ?? '' })
      return info?.path ?? ''
    })
    return Promise.all(paths)
  }

  /**
   * Opens a page of the web for a computer without a browser of its own. It shares neither storage
   * nor window with the application, and closes with it.
   */
  async openWebPage(url: string) {
    if (!this.#browser) throw new Error('The window is closed.')
    this.#web ??= await this.#browser.createBrowserContext()
    const page = await this.#web.newPage()
    const session = await page.createCDPSession()
    session.on('Page.frameRequestedNavigation', ({ url: next }) => {
      if (!next.startsWith(`${LINK_SCHEME}://`)) return
      this.#options.onLink(next) // the system may not know the scheme
      page.close().catch(() => {})
    })
    await session.send('Page.enable')
    page.goto(url).catch(() => {}) // the page itself shows what went wrong
  }

  /** The page has stopped answering: its process is ended, and a new one loads the page. */
  async restartPage() {
    await this.#session?.send('Page.crash').catch(() => {})
  }

  async close() {
    await this.#browser?.close().catch(() => {})
  }

  /** A browser may crash while it starts, and be fine the next time. */
  async #open() {
    await this.#launch().catch((error) => {
      log.warn('[main] the browser did not start, trying again', error)
      this.#browser?.process()?.kill('SIGKILL') // it may run without a page
      return this.#launch()
    })
  }

  async #launch() {
    const { program, profileDir, port, headless, devtoolsPort } = this.#options
    await prepareProfile(profileDir)
    const browser = await launchBrowser([program], join(profileDir, 'crashes'), [
      `--user-data-dir=${profileDir}`,
      `--host-resolver-rules=MAP ${new URL(WINDOW_ORIGIN).host}:80 127.0.0.1:${port}`,
      `--app=${FIRST_SIGHT}`,
      '--class=quorvane-tools',
      ...(headless ? ['--headless', '--window-size=1280,800'] : ['--start-maximized']),
      ...(devtoolsPort === undefined ? [] : [`--remote-debugging-port=${devtoolsPort}`]),
    ])
    this.#browser = browser
    browser.once('disconnected', () => this.#gone(browser))
    const [page] = await browser.pages()
    if (!page) throw new Error('The browser opened no page.')
    await this.#adopt(page)
    this.#hasFrame = !headless && (process.platform !== 'linux' || (await this.#isManaged()))
    await this.#loading.load()
    logGraphics(browser).catch((error) => log.warn('[main] gpu unknown', error))
  }

  /** On Linux a window manager draws the frames, and it also is who maximizes the new window. */
  async #isManaged() {
    const giveUpAt = Date.now() + LONGEST_WAIT_FOR_MANAGER_MS
    while (Date.now() < giveUpAt) {
      if (await this.isMaximized()) return true
      await setTimeout(10)
    }
    return false
  }

  async #adopt(page: Page) {
    const session = await page.createCDPSession()
    this.#session = session
    this.#page = page // not before, or a page that has died meanwhile would stay
    // This denies whatever it doesn't name.
    const allowed: Permission[] = ['notifications', 'clipboard-sanitized-write']
    await page.browserContext().overridePermissions(WINDOW_ORIGIN, allowed)
    page.on('dialog', async (dialog) => {
      if (dialog.type() !== 'beforeunload') return
      if (this.#loading.isReplacing || this.#options.mayClose()) return dialog.accept()
      await dialog.dismiss()
      await this.hide()
    })
    page.on('framenavigated', (frame) => {
      if (frame === page.mainFrame()) this.#countAsTouched()
    })
    // A page of the web may still be open, and would keep the browser running without a window.
    page.once('close', () => this.close())
    this.#loading.follow(page, session)
  }

  /** The browser closes a page that nobody has touched yet without asking it. */
  #countAsTouched() {
    this.#session?.send('Runtime.evaluate', { expression: '', userGesture: true }).catch(() => {})
  }

  async #gone(browser: Browser) {
    this.#browser = this.#page = this.#session = this.#web = undefined
    this.#loading.stop()
    const program = browser.process()
    if (program && program.exitCode === null && program.signalCode === null) {
      await once(program, 'exit')
    }
    if (this.#options.mayClose()) return
    if (program?.exitCode === 0) {
      log.info('[main] window closed; the application goes on. Start it again to see it.')
    } else {
      log.error(`[main] browser gone: ${program?.signalCode ?? program?.exitCode}`)
      this.#loading.noteLoss()
      await this.#opening?.catch(() => {}) // it may end well, and yet without a window
      await this.show()
    }
  }

  async #state() {
    const found = await this.#session?.send('Browser.getWindowForTarget')
    return found?.bounds.windowState
  }

  async #setState(windowState: 'normal' | 'minimized' | 'maximized') {
    const found = await this.#session?.send('Browser.getWindowForTarget')
    if (!found) return
    await this.#session?.send('Browser.setWindowBounds', {
      windowId: found.windowId,
      bounds: { windowState },
    })
  }

  /** A window smaller than the screens are made for grows back. */
  async keepMinimumSize() {
    const found = await this.#session?.send('Browser.getWindowForTarget')
    const { windowState, width = 0, height = 0 } = found?.bounds ?? {}
    if (windowState !== 'normal' || (width >= MINIMUM.width && height >= MINIMUM.height)) return
    await this.#session?.send('Browser.setWindowBounds', {
      windowId: found?.windowId ?? 0,
      bounds: {
        width: Math.max(width, MINIMUM.width),
        height: Math.max(height, MINIMUM.height),
      },
    })
  }
}

/** What the graphics card does and what the processor must do in its place. */
async function logGraphics(browser: Browser) {
  const session = await browser.target().createCDPSession()
  const { gpu } = await session.send('SystemInfo.getInfo')
  log.info(`[main] gpu ${JSON.stringify(gpu.featureStatus)}`)
}
