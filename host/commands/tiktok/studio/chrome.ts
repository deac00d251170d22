import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import type { Browser, Page, Point, WindowBounds } from 'puppeteer-core'
import { PRODUCT_NAME } from '../../../../common/product'
import { launchBrowser } from '../../../shell/launchBrowser'
import { prepareProfile } from '../../../shell/prepareProfile'
import { TikTokError } from '../errors'
import { findChrome } from '../findChrome'
import { keyringArgs } from '../keyring'
import type { LaunchParams } from '../protocol'
import { setTaskbarButton } from './taskbar'

export type Chrome = Awaited<ReturnType<typeof openChrome>>

const SIZE = { width: 1280, height: 800 }
const CORNER = { left: 60, top: 40 }

/** After that nobody comes, and the videos of other accounts wait as well. */
const LONGEST_WAIT_FOR_PERSON_MS = 2 * 60_000
/** Whoever has begun may have to look for their telephone. */
const LONGEST_PAUSE_OF_PERSON_MS = 5 * 60_000

/** Opens the browser of one account, with one page of TikTok. `onClose` hears when that has gone. */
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
  const cover =
    params.invisible && !headless ? await whileOpen(openCover(browser, outOfSight(params))) : null
  const page = await whileOpen(
    browser.newPage(
      cover
        ? { type: 'tab', background: true }
        : { type: 'window', windowBounds: { ...CORNER, ...SIZE } },
    ),
  )
  // A page that asks whether it may be left, may.
  page.on('dialog', (dialog) =>
    (dialog.type() === 'beforeunload' ? dialog.accept() : dialog.dismiss()).catch(() => {}),
  )
  for (const tab of [cover, page]) {
    tab?.once('close', () => {
      onClose()
      close().catch(() => {}) // without its window it would stay for nothing
    })
  }
  if (timezone) await page.emulateTimezone(timezone)
  if (cover) {
    await page.emulateFocusedPage(true) // a page that nobody looks at uploads nothing
    void setTaskbarButton(pid, false)
  }

  let isQuiet = headless
  let isAsking = false
  let tellAsking = (_isAsking: boolean) => {}
  let ownClicks = 0

  const move = async (bounds: WindowBounds) =>
    browser.setWindowBounds(await page.windowId(), bounds)
  const show = async () => {
    await move({ windowState: 'normal' })
    await move({ ...CORNER, ...SIZE }) // out of sight, it may have been on another screen
    const size = await (cover ?? page).evaluate(fitScreen, SIZE, CORNER)
    await move({ ...CORNER, ...size })
    await page.bringToFront() // or what is typed goes into the address bar
  }
  if (!cover && !headless) await whileOpen(show())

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

    /** `listener` hears when the window comes forward for the user, and when it has gone again. */
    onAsking(listener: typeof tellAsking) {
      tellAsking = listener
    },

    /** From now on the window never comes forward. */
    keepQuiet() {
      isQuiet = true
    },

    /** Shows the window that waits for the user once more; false where none does. */
    async comeForward() {
      if (isAsking) await show()
      return isAsking
    },

    /** Lets the user do what only a person can, and answers whether that was done. */
    async askPerson(isDone: () => Promise<boolean>) {
      if (isQuiet) return false
      isAsking = true
      if (cover) await setTaskbarButton(pid, true)
      await leaveField(page).catch(() => {}) // another page may be coming
      await show()
      tellAsking(true)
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
      if (cover) {
        await cover.bringToFront()
        await move(outOfSight(params))
        void setTaskbarButton(pid, false) // gives the keyboard back, too
      }
      isAsking = false
      tellAsking(false)
      isQuiet = !done // who didn't come now won't come for the next question
      return done
    },

    close,
  }
}

/** TikTok has buttons at the lower end of its pages. Runs in the page. */
const fitScreen = (size: typeof SIZE, corner: typeof CORNER) => ({
  width: Math.min(size.width, screen.availWidth - corner.left),
  height: Math.min(size.height, screen.availHeight - corner.top),
})

/** Whoever is typing elsewhere when the window comes forward would go on in the caption. */
const leaveField = (page: Page) =>
  page.evaluate(() => (document.activeElement as HTMLElement | null)?.blur())

const COVER = `<title>${PRODUCT_NAME}</title>
<style>body { font: 18px system-ui; text-align: center; margin: 30vh 2em }</style>
<p lang="vi">${PRODUCT_NAME} đang dùng TikTok trong cửa sổ này. Xong việc, cửa sổ sẽ tự đóng.
<p lang="en">${PRODUCT_NAME} is using TikTok in this window, which closes by itself when that is done.`

/**
 * A click in the tab that a window shows brings that window forward, wherever it is. One in a tab behind that doesn't.
 * So this is what a window out of sight shows, and TikTok's page lies behind it.
 */
async function openCover(browser: Browser, windowBounds: WindowBounds) {
  // In front, it would take the keyboard from whatever the user is typing in.
  const cover = await browser.newPage({ type: 'window', windowBounds, background: true })
  await cover.setContent(COVER)
  return cover
}

/** Tells whether somebody is there. The browser's own `userActivation` also takes Puppeteer's questions for a user. */
export const countPresses = (page: Page): Promise<number> =>
  page.evaluate(() =>
    ['pointerdown', 'keydown'].reduce(
      (count, event) => count + (performance.eventCounts.get(event) ?? 0),
      0,
    ),
  )

/** Calls `onUse` when somebody uses a page of the browser within a second, or has just opened it. */
export async function hearUse(browser: Browser, onUse: () => void) {
  for (const page of await browser.pages()) page.evaluate(nextUse).then(onUse, () => {})
}

/**
 * Fails when nobody comes. The browser's own counts lack movement, and take what is drawn anew under a resting mouse
 * for some. Runs in the page.
 */
const nextUse = () =>
  new Promise<void>((resolve, reject) => {
    if (performance.now() < 5000) resolve()
    const signal = AbortSignal.timeout(1000)
    signal.addEventListener('abort', reject)
    for (const event of ['keydown', 'pointerdown', 'pointermove', 'wheel']) {
      window.addEventListener(event, () => resolve(), { capture: true, signal })
    }
  })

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
    ...keyringArgs(userDataDir),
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
