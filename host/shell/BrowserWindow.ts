import { once } from 'node:events'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import type { Browser, BrowserContext, CDPSession, Page, Permission } from 'puppeteer-core'
import { LINK_SCHEME, PRODUCT_NAME } from '../../common/product'
import { log } from '../lib/log'
import { WINDOW_ORIGIN } from './LoopbackServer'
import { launchBrowser } from './launchBrowser'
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

/** Longer than it takes to notice that a page hangs. */
const LONGEST_LOOP_MS = 60_000

const LONGEST_WAIT_FOR_MANAGER_MS = 500

/** How often in a row the page may fail to load. Each time it is waited for twice as long. */
const MOST_VAIN_LOADS = 7
const SHORTEST_PAUSE_MS = 100
const LONGEST_LOAD_MS = 5000

const MINIMUM = { width: 960, height: 600 }

/**
 * What the window shows before the page. The page's address holds the key of this run, and every
 * user of the computer can read a program's arguments; so the address follows over the pipe.
 */
const FIRST_SIGHT = `data:text/html,<title>${PRODUCT_NAME}</title><style>:root{color-scheme:light dark;background:light-dark(%23fdfafc,%23140c12)}</style>`

/** The application's window: a browser without its own controls, driven over a pipe. */
export class BrowserWindow {
  readonly #options: Options
  #browser: Browser | undefined
  #page: Page | undefined
  #session: CDPSession | undefined
  #web: BrowserContext | undefined
  #opening: Promise<void> | undefined
  #reloading = false
  #isLoadDue = false
  /** The load whose page is not there yet. */
  #awaited: symbol | undefined
  /** Since the page was last there with all its parts. */
  #vainLoads = 0
  /** Where the page is. */
  #route = '/'
  #hasFrame = false
  #lostAt = 0

  constructor(options: Options) {
    this.#options = options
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
    if (this.#vainLoads <= MOST_VAIN_LOADS) return
    this.#vainLoads = 0
    await this.#load()
  }

  async hide() {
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
    await this.#load()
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
    this.#session = await page.createCDPSession()
    this.#page = page // not before, or a page that has died meanwhile would stay
    // This denies whatever it doesn't name.
    const allowed: Permission[] = ['notifications', 'clipboard-sanitized-write']
    await page.browserContext().overridePermissions(WINDOW_ORIGIN, allowed)
    page.on('dialog', async (dialog) => {
      if (dialog.type() !== 'beforeunload') return
      if (this.#reloading || this.#options.mayClose()) return dialog.accept()
      await dialog.dismiss()
      await this.hide()
    })
    page.on('framenavigated', (frame) => {
      if (frame !== page.mainFrame()) return
      this.#countAsTouched()
      const { origin, pathname, search } = new URL(frame.url())
      if (origin === WINDOW_ORIGIN && pathname !== '/start') this.#route = pathname + search
    })
    // A page of the web may still be open, and would keep the browser running without a window.
    page.once('close', () => this.close())
    page.on('domcontentloaded', async () => {
      // Whatever came before is no place to go back to.
      this.#session?.send('Page.resetNavigationHistory').catch(() => {})
      if (!page.url().startsWith('chrome-error:')) return
      const code = page.$eval('.error-code', (element) => element.textContent)
      this.#loadAgain(`did-fail-load: ${await code.catch(() => 'unknown')}`)
    })
    page.on('load', () => this.#look(page))
    page.on('error', (error) => this.#loadAgain(`render-process-gone: ${error.message}`))
  }

  /** The browser closes a page that nobody has touched yet without asking it. */
  #countAsTouched() {
    this.#session?.send('Runtime.evaluate', { expression: '', userGesture: true }).catch(() => {})
  }

  async #load() {
    const load = Symbol()
    this.#awaited = load
    this.#isLoadDue = false
    this.#reloading = true
    const longest = LONGEST_LOAD_MS * 2 ** this.#vainLoads
    setTimeout(longest, null, { ref: false }).then(() => this.#failed(load, 'no end'))
    const url = `${this.#options.address}&route=${encodeURIComponent(this.#route)}`
    try {
      const answer = await this.#session?.send('Page.navigate', { url })
      // A page that was cut off before its script took the key from the address is still there.
      if (answer && !answer.loaderId) await this.#session?.send('Page.reload')
      if (answer?.errorText) this.#failed(load, answer.errorText)
    } catch (error) {
      log.warn('[main] the page did not load', error)
    }
    this.#reloading = false
  }

  /** Without its network process, the browser takes what has come of the page for all there is. */
  async #look(page: Page) {
    if (!page.url().startsWith(WINDOW_ORIGIN)) return
    const isWhole = () =>
      'api' in globalThis && !globalThis.lacksParts && document.getElementById('root') !== null
    const found = await page.evaluate(isWhole).catch(() => null) // null when it has just crashed
    if (found === false) await this.#loadAgain('did-fail-load: parts are missing')
    if (!found) return
    this.#awaited = undefined
    this.#vainLoads = 0
  }

  /** A load that is no longer awaited has ended well, or for the next one. */
  #failed(load: symbol, reason: string) {
    if (this.#awaited === load) this.#loadAgain(`did-fail-load: ${reason}`)
  }

  /** A page that never loads is left alone in the end, until its user asks for the window again. */
  async #loadAgain(reason: string) {
    log.error(`[main] ${reason}`)
    if (this.#isLoadDue) return
    if (!this.#awaited) this.#noteLoss()
    else if (++this.#vainLoads > 1) this.#route = '/'
    this.#awaited = undefined
    if (this.#vainLoads > MOST_VAIN_LOADS) {
      log.error('[main] the page is not loaded any more')
      return
    }
    this.#isLoadDue = true
    await setTimeout(this.#vainLoads && SHORTEST_PAUSE_MS * 2 ** this.#vainLoads)
    if (this.#isLoadDue) await this.#load()
  }

  /** A lost page comes back to where it was, unless that is where it is lost again and again. */
  #noteLoss() {
    if (Date.now() < this.#lostAt + LONGEST_LOOP_MS) this.#route = '/'
    this.#lostAt = Date.now()
  }

  async #gone(browser: Browser) {
    this.#browser = this.#page = this.#session = this.#web = this.#awaited = undefined
    this.#vainLoads = 0
    const program = browser.process()
    if (program && program.exitCode === null && program.signalCode === null) {
      await once(program, 'exit')
    }
    if (this.#options.mayClose()) return
    if (program?.exitCode === 0) {
      log.info('[main] window closed; the application goes on. Start it again to see it.')
    } else {
      log.error(`[main] browser gone: ${program?.signalCode ?? program?.exitCode}`)
      this.#noteLoss()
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
