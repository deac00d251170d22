import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import type { Browser, Page, Point, WindowBounds } from 'puppeteer-core'
import { launchBrowser } from '../../../shell/launchBrowser'
import { prepareProfile } from '../../../shell/prepareProfile'
import { TikTokError } from '../errors'
import { findChrome } from '../findChrome'
import type { LaunchParams } from '../protocol'
import { leaveTaskbar } from './taskbar'

export type Chrome = Awaited<ReturnType<typeof openChrome>>

const SIZE = { width: 1280, height: 800 }
const ON_SCREEN = { left: 60, top: 40, ...SIZE }

/** After that nobody comes, and the videos of other accounts wait as well. */
const LONGEST_WAIT_FOR_PERSON_MS = 2 * 60_000
/** Whoever has begun may have to look for their telephone. */
const LONGEST_PAUSE_OF_PERSON_MS = 5 * 60_000

/** Opens the browser of one account, with a single page. `onClose` hears when that has gone. */
export async function openChrome(params: LaunchParams, onClose: () => void) {
  const { headless, timezone } = params
  const browser = await launch(params)
  const whileOpen = endingWith(browser)
  let closing: Promise<void> | undefined
  /** Ends when the browser has. Puppeteer's own answers too soon where that is ending already. */
  const close = () => {
    closing ??= browser.close()
    return closing
  }
  const pid = browser.process()?.pid ?? null
  const isHidden = params.invisible && !headless
  const place = isHidden ? outOfSight(params) : ON_SCREEN
  // In front, it would take the keyboard from whatever the user is typing in.
  const page = await whileOpen(
    browser.newPage({ type: 'window', windowBounds: place, background: isHidden }),
  )
  // A page that asks whether it may be left, may.
  page.on('dialog', (dialog) =>
    (dialog.type() === 'beforeunload' ? dialog.accept() : dialog.dismiss()).catch(() => {}),
  )
  page.once('close', () => {
    onClose()
    close().catch(() => {}) // without its window it would stay for nothing
  })
  if (timezone) await page.emulateTimezone(timezone)
  if (isHidden) await page.emulateFocusedPage(true) // a page that nobody looks at uploads nothing
  if (isHidden && pid !== null) void leaveTaskbar(pid)

  let isQuiet = headless
  let isAsking = false
  let ownClicks = 0

  const move = async (bounds: WindowBounds) =>
    browser.setWindowBounds(await page.windowId(), bounds)

  return {
    pid,
    page,
    whileOpen,
    canBeSeen: !headless,
    isGone: () => !browser.connected || page.isClosed(),

    /** The user has closed the window that came forward for them. */
    isDeclined: () => isAsking && (!browser.connected || page.isClosed()),

    async click({ x, y }: Point) {
      ownClicks++
      await page.mouse.click(x, y)
    },

    /** From now on the window never comes forward. */
    keepQuiet() {
      isQuiet = true
    },

    /** Lets the user do what only a person can, and answers whether that was done. */
    async askPerson(isDone: () => Promise<boolean>) {
      if (isQuiet) return false
      isAsking = true
      await move({ windowState: 'normal' })
      await move(ON_SCREEN)
      await page.bringToFront()
      let giveUpAt = Date.now() + LONGEST_WAIT_FOR_PERSON_MS
      const countTheirs = async () => (await countPresses(page)) - ownClicks
      let presses = await countTheirs().catch(() => 0)
      let done = false
      while (!done && Date.now() < giveUpAt) {
        await setTimeout(500)
        const latest = await countTheirs().catch(() => presses)
        if (latest !== presses) giveUpAt = Date.now() + LONGEST_PAUSE_OF_PERSON_MS
        presses = latest
        done = await isDone()
      }
      if (isHidden) await move(place)
      isAsking = false
      isQuiet = !done // who didn't come now won't come for the next question
      return done
    },

    close,
  }
}

/** Tells whether somebody is there. The browser's own `userActivation` also takes Puppeteer's questions for a user. */
export const countPresses = (page: Page): Promise<number> =>
  page.evaluate(() =>
    ['pointerdown', 'keydown'].reduce(
      (count, event) => count + (performance.eventCounts.get(event) ?? 0),
      0,
    ),
  )

/**
 * Has the next request go out on a new connection. Where an old one breaks off, the browser sends its request again
 * by itself, several times, though the first one had arrived.
 */
export async function forgetConnections(browser: Browser) {
  const tab = await browser.newPage({ background: true })
  try {
    await tab.goto('chrome://net-internals/#sockets')
    await tab.evaluate("chrome.send('closeIdleSockets')")
    await setTimeout(100) // it doesn't say when that is done
  } finally {
    await tab.close()
  }
}

/** Some of what is asked of a browser never ends when that does. */
function endingWith(browser: Browser) {
  const lost = new Promise<never>((_, reject) => {
    browser.once('disconnected', () => reject(new TikTokError('TikTokBrowserClosed')))
  })
  lost.catch(() => {}) // it may end while nothing is asked
  return <Answer>(question: Promise<Answer>) => Promise.race([question, lost])
}

/** Windows has a small rest of a minimized window on the screen, once that has left the taskbar. */
const outOfSight = ({ windowPosition }: LaunchParams): WindowBounds =>
  process.platform === 'win32' && windowPosition
    ? { left: windowPosition.x, top: windowPosition.y, ...SIZE }
    : { windowState: 'minimized' }

async function launch({ chromePath, userDataDir, headless, proxy, lang }: LaunchParams) {
  const program = findChrome(chromePath)
  if (!program) throw new TikTokError('TikTokRuntimeMissing')
  if (!(await prepareProfile(userDataDir))) {
    throw new TikTokError('TikTokLaunchFailed', 'The disk is full.', 'DISK_FULL')
  }
  const args = [
    `--user-data-dir=${userDataDir}`,
    '--no-startup-window',
    `--lang=${lang}`,
    ...(headless ? ['--headless', `--window-size=${SIZE.width},${SIZE.height}`] : []),
    ...(proxy ? [`--proxy-server=${proxy.server}`] : []),
  ]
  try {
    return await launchBrowser([program], join(userDataDir, 'crashes'), args, {
      keepsSignIns: true,
    })
  } catch (error) {
    throw new TikTokError('TikTokLaunchFailed', (error as Error).message)
  }
}
