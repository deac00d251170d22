import { setTimeout } from 'node:timers/promises'
import type { CDPSession, Page } from 'puppeteer-core'
import { log } from '../lib/log'
import { WINDOW_ORIGIN } from './LoopbackServer'

/**
 * What the window shows before the page. The page's address holds the key of this run, and every user of the
 * computer can read a program's arguments; so that address follows over the pipe.
 */
export const FIRST_SIGHT = `${WINDOW_ORIGIN}/first-sight.html`

/** Longer than it takes to notice that a page hangs. */
const LONGEST_LOOP_MS = 60_000

/** How often in a row the page may fail to load. Each time it is waited for twice as long. */
const MOST_VAIN_LOADS = 7
const SHORTEST_PAUSE_MS = 100
const LONGEST_LOAD_MS = 5000

/** Each is an object of its own, so that what comes late is known to belong to an earlier one. */
interface Stage {
  name: 'idle' | 'loading' | 'due' | 'given up'
  /** Since the page was last there with all its parts. */
  vainLoads: number
}

const IDLE: Stage = { name: 'idle', vainLoads: 0 }

/**
 * Loads the page, and loads it again where that fails or the page is lost. This outlives the browser,
 * so that the page comes back to where it was.
 */
export class PageLoading {
  /** The page's address, with the key of this run. */
  readonly #address: string
  #session: CDPSession | undefined
  #stage = IDLE
  #isReplacing = false
  /** Where the page is. */
  #route = '/'
  #lostAt = 0

  constructor(address: string) {
    this.#address = address
  }

  /** Whether the page that is there is asked to make way for a new one. */
  get isReplacing() {
    return this.#isReplacing
  }

  /** Looks after the page of a new browser. */
  follow(page: Page, session: CDPSession) {
    this.#session = session
    page.on('framenavigated', (frame) => {
      if (frame !== page.mainFrame() || frame.url() === FIRST_SIGHT) return
      const { origin, pathname, search } = new URL(frame.url())
      if (origin === WINDOW_ORIGIN && pathname !== '/start') this.#route = pathname + search
    })
    page.on('domcontentloaded', async () => {
      // Whatever came before is no place to go back to.
      session.send('Page.resetNavigationHistory').catch(() => {})
      if (!page.url().startsWith('chrome-error:')) return
      const code = page.$eval('.error-code', (element) => element.textContent)
      this.#loadAgain(`did-fail-load: ${await code.catch(() => 'unknown')}`)
    })
    page.on('load', () => this.#look(page))
    page.on('error', (error) => this.#loadAgain(`render-process-gone: ${error.message}`))
  }

  load() {
    return this.#load(0)
  }

  async loadIfGivenUp() {
    if (this.#stage.name === 'given up') await this.load()
  }

  /** The browser has gone: nothing is loaded before there is a new one. */
  stop() {
    this.#stage = IDLE
  }

  /** A lost page comes back to where it was, unless that is where it is lost again and again. */
  noteLoss() {
    if (Date.now() < this.#lostAt + LONGEST_LOOP_MS) this.#route = '/'
    this.#lostAt = Date.now()
  }

  async #load(vainLoads: number) {
    const load: Stage = { name: 'loading', vainLoads }
    this.#stage = load
    this.#isReplacing = true
    const longest = LONGEST_LOAD_MS * 2 ** vainLoads
    setTimeout(longest, null, { ref: false }).then(() => this.#failed(load, 'no end'))
    const url = `${this.#address}&route=${encodeURIComponent(this.#route)}`
    try {
      const answer = await this.#session?.send('Page.navigate', { url })
      // A page that was cut off before its script took the key from the address is still there.
      if (answer && !answer.loaderId) await this.#session?.send('Page.reload')
      if (answer?.errorText) this.#failed(load, answer.errorText)
    } catch (error) {
      log.warn('[main] the page did not load', error)
    }
    this.#isReplacing = false
  }

  /** Without its network process, the browser takes what has come of the page for all there is. */
  async #look(page: Page) {
    if (!page.url().startsWith(WINDOW_ORIGIN) || page.url() === FIRST_SIGHT) return
    const isWhole = () =>
      'api' in globalThis && !globalThis.lacksParts && document.getElementById('root') !== null
    const found = await page.evaluate(isWhole).catch(() => null) // null when it has just crashed
    if (found === false) await this.#loadAgain('did-fail-load: parts are missing')
    // A load that is due remains so, for the page may have crashed since.
    if (found && this.#stage.name !== 'due') this.#stage = IDLE
  }

  /** A load that is no longer awaited has ended well, or for the next one. */
  #failed(load: Stage, reason: string) {
    if (this.#stage === load) this.#loadAgain(`did-fail-load: ${reason}`)
  }

  /** A page that never loads is left alone in the end, until its user asks for the window again. */
  async #loadAgain(reason: string) {
    log.error(`[main] ${reason}`)
    const { name, vainLoads: before } = this.#stage
    if (name === 'due') return
    const vainLoads = name === 'idle' ? 0 : before + 1
    if (name === 'idle') this.noteLoss()
    else if (vainLoads > 1) this.#route = '/'
    if (vainLoads > MOST_VAIN_LOADS) {
      this.#stage = { name: 'given up', vainLoads }
      log.error('[main] the page is not loaded any more')
      return
    }
    const due: Stage = { name: 'due', vainLoads }
    this.#stage = due
    await setTimeout(vainLoads && SHORTEST_PAUSE_MS * 2 ** vainLoads)
    if (this.#stage === due) await this.#load(vainLoads)
  }
}
