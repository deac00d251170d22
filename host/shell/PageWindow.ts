import { setTimeout } from 'node:timers/promises'
import { CHANNEL_NAMES } from '../../common/channels'
import type { HostEvents } from '../../common/events'
import type { Answer, Peer } from '../../common/peer'
import { type LogLevel, log } from '../lib/log'
import { BrowserWindow } from './BrowserWindow'
import { contentSecurityPolicy } from './contentSecurityPolicy'
import { findBrowser, profileFolder } from './findBrowser'
import { listFolder } from './folderListing'
import { type Handler, LoopbackServer, lossOf, WINDOW_ORIGIN } from './LoopbackServer'
import type { AppWindow, MessageBox, OpenDialog, SaveDialog } from './Shell'

interface Options {
  appDataDir: string
  page: Handler
  bridgeScript: string
  serviceAddress: string
  hasOwnService: boolean
  isPackaged: boolean
  headless: boolean
  devtoolsPort?: number
  /** Whether a window that the user closes may end; else it is only hidden. */
  mayClose: () => boolean
  /** Receives the links of the application's scheme that its own browser would open. */
  onLink: (link: string) => void
}

const ALIVE_EVERY_MS = 15_000

/** What the page still has to say goes to a service that may not answer. */
const LONGEST_GOODBYE_MS = 3000

/** What the bridge script must know without asking. */
const hostFacts = (
  { headless, serviceAddress, hasOwnService }: Options,
  window: BrowserWindow | undefined,
) => ({
  platform: process.platform as string,
  channels: CHANNEL_NAMES as string[],
  serviceAddress,
  hasOwnService,
  /** The page's origin in the window that a user sees, where it must not behave as in a browser. */
  windowOrigin: headless ? null : WINDOW_ORIGIN,
  /** The page needs no title bar of its own; a browser that the user opened has one too. */
  hasFrame: window?.hasFrame ?? true,
})
export type HostFacts = ReturnType<typeof hostFacts>

/** The main window: the page on its loopback server, in a browser window where there is one. */
export class PageWindow implements AppWindow {
  readonly #server: LoopbackServer
  readonly #options: Options
  #browser: BrowserWindow | undefined
  #answer: Answer = () => {
    throw new Error('The application is still starting.')
  }
  #onResized = () => {}
  #watch: NodeJS.Timeout | undefined
  /** Where any browser on this machine finds the page's own files. */
  origin = ''

  constructor(options: Options) {
    this.#options = options
    this.#server = new LoopbackServer({
      appDataDir: options.appDataDir,
      page: options.page,
      bridgeScript: () => {
        const facts = JSON.stringify(hostFacts(options, this.#browser))
        return `const hostFacts = ${facts};\n${options.bridgeScript}`
      },
      contentSecurityPolicy: options.isPackaged
        ? contentSecurityPolicy(options.serviceAddress)
        : null,
      answer: (name, args) => {
        const own = this.#ownRequests[name]
        return own ? own(...(args as never[])) : this.#answer(name, args)
      },
    })
  }

  /** What the bridge itself asks, beside the application's channels. */
  readonly #ownRequests: Record<string, (...args: never[]) => unknown> = {
    'bridge:log': (level: LogLevel, text: string) => log[level](text),
    'bridge:resized': () => {
      this.#onResized()
      if (!this.#options.headless) this.#browser?.keepMinimumSize()
    },
    'bridge:filePaths': (request: number) => this.#browser?.filePaths(request) ?? null,
    'bridge:list': listFolder,
    'bridge:pressed': (hasKeyboard: boolean) => [...this.#presses].at(-1)?.(hasKeyboard),
  }

  async start(answer: Answer) {
    this.#answer = answer
    const port = await this.#server.start()
    this.origin = `http://127.0.0.1:${port}`
    const { headless, devtoolsPort, appDataDir, mayClose, onLink } = this.#options
    const program = findBrowser()
    if (program && (headless || hasDisplay())) {
      this.#browser = new BrowserWindow({
        program,
        profileDir: profileFolder(program, appDataDir),
        address: this.#server.address(WINDOW_ORIGIN),
        port,
        headless,
        devtoolsPort,
        mayClose,
        onLink,
      })
      this.#watch = setInterval(() => this.#restartWhenDead(), ALIVE_EVERY_MS).unref()
      await this.show()
    } else {
      const why = program ? 'There is no display here.' : 'No Chromium-family browser was found.'
      const address = this.#server.address(this.origin)
      // Not into the log file, since the address holds the key.
      console.log(`\n${why} Open this address in a browser on this machine:\n\n  ${address}\n`)
    }
  }

  show = async () => this.#browser?.show()
  hide = async () => this.#browser?.hide()
  toggleMaximize = async () => this.#browser?.toggleMaximize()
  isMaximized = async () => (await this.#browser?.isMaximized()) ?? false

  async showQuestion() {
    const press = [...this.#presses].at(-1)
    if (press) press(true)
    else await this.show()
  }

  onResized(listener: () => void) {
    this.#onResized = listener
  }

  send<Event extends keyof HostEvents>(event: Event, payload: HostEvents[Event]) {
    this.#server.send(event, payload)
  }

  async ask<Event extends keyof HostEvents>(event: Event, payload: HostEvents[Event]) {
    return this.#server.page?.call('event', event, payload)
  }

  get pageGone() {
    return this.#server.pageGone
  }

  async isSaved() {
    const { page } = this.#server
    if (!page) return true
    return (await lossOf(page)) !== 'unsaved'
  }

  async destroy() {
    clearInterval(this.#watch)
    const goodbye = this.#server.page?.call('event', 'app:quitting').catch(() => {})
    await Promise.race([goodbye, setTimeout(LONGEST_GOODBYE_MS)])
    this.#server.endWork() // while the page is there to hear of all that is finished
    await this.#browser?.close()
    this.#browser = undefined // a dialog that was still open would show its window again
    this.#server.stop()
  }

  /** Who hears of presses, for each dialog of the system that is open; the latest one is last. */
  readonly #presses = new Set<(hasKeyboard: boolean) => void>()

  /** What the page shows for a desktop that can't; without a page nobody answers. */
  readonly shownInPage = {
    notify: (title: string, body: string, onClick: () => void) => {
      // The answer comes when the notification is clicked or closed.
      const answer = this.#server.page?.call('notify', title, body).catch(() => false)
      answer?.then((clicked) => clicked && onClick())
    },
    openUrl: async (url: string) => {
      if (this.#browser) return this.#browser.openWebPage(url)
      const isOpen = await this.#server.page?.call('openUrl', url)
      if (!isOpen) throw new Error('The browser did not let the page open another one.')
    },
    openDialog: (options: OpenDialog) => this.#ask<string[] | null>('openDialog', options, null),
    saveDialog: (options: SaveDialog) => this.#ask<string | null>('saveDialog', options, null),
    messageBox: (box: MessageBox) => this.#ask<number>('messageBox', box, box.cancelButton),
    cover: (onPress: (hasKeyboard: boolean) => void) => {
      const tell = () => this.#server.page?.tell('cover', this.#presses.size > 0)
      this.#presses.add(onPress)
      tell()
      return () => {
        this.#presses.delete(onPress)
        tell()
      }
    },
    gone: () => this.pageGone,
  }

  async #ask<Result>(dialog: string, options: object, cancelled: Result) {
    await this.show() // the question may come while the window is hidden
    return ((await this.#server.page?.call(dialog, options)) ?? cancelled) as Result
  }

  #unanswered: Peer | undefined

  /** A page that leaves two questions in a row unanswered hangs, unless somebody debugs it. */
  #restartWhenDead() {
    const { page } = this.#server
    if (!page || this.#options.devtoolsPort !== undefined) return
    if (this.#unanswered === page) {
      log.warn('[main] renderer unresponsive, reloading')
      this.#browser?.restartPage()
    }
    this.#unanswered = page
    page
      .call('alive')
      .catch(() => {})
      .then(() => {
        this.#unanswered = undefined
      })
  }
}

/** Whether this computer can show a window. */
export const hasDisplay = () =>
  process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
