import { createHash } from 'node:crypto'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, ElementHandle, Page } from 'puppeteer-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { enqueueWrite, readFileGraceful } from '../../host/lib/atomicFile'
import { launchBrowser, patient } from '../../tests/support/browser'
import { startService } from '../service'

const VIDEO = 'a video'

let folder: string
/**
 * `start` replaces both of these, so whatever was taken from them before a restart is out of date.
 */
let service: Awaited<ReturnType<typeof startService>>
let site: Awaited<ReturnType<typeof service.tiktok>>
let browser: Browser
let page: Page
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-tiktok-'))
  await writeFile(join(folder, 'áo thun.mp4'), VIDEO)
  await start()
  browser = await launchBrowser()
})
beforeEach(async () => {
  // A new context has no cookies, so each test begins signed out.
  const context = await browser.createBrowserContext()
  page = patient(await context.newPage())
  // The browser's day may differ from that of the process running the tests, so dates are worked
  // out inside the page.
  await page.emulateTimezone('America/Los_Angeles')
})
afterAll(async () => {
  // The service keeps its state in the folder, so it stops before the folder goes.
  await browser.close()
  await service.stop()
  await rm(folder, { recursive: true })
})

async function start() {
  service = await startService({
    resourcesDir: folder,
    publishedDir: folder,
    kept: { folder, port: 0, read: readFileGraceful, write: enqueueWrite },
  })
  site = await service.tiktok()
}

const open = (path: string) => page.goto(new URL(path, site.address).href)

/** Presses it as soon as it is there and nothing covers it. */
const press = (selector: string) => page.locator(selector).click()

/**
 * Both kinds are taken through the same steps to 21:35. `chosen` matches once the page shows that
 * time.
 */
const PICKERS = {
  new: {
    ...{ day: '[aria-label="Select date"]', time: '[aria-label="Select time"]' },
    ...{ hour: '[aria-label="Hours 21"]', minute: '[aria-label="Minutes 35"]' },
    chosen: '[aria-label="Select time"]::-p-text(21:35)',
  },
  old: {
    ...{ day: '.scheduled-picker input:last-child', time: '.scheduled-picker input:first-child' },
    ...{ hour: '[data-hour="21"]', minute: '[data-minute="35"]' },
    chosen: 'input[value="21:35"]',
  },
}

test.each(['new', 'old'] as const)(
  'posts as its page was filled in, with the %s pickers',
  async (pickers) => {
    // The upload page is rendered from these answers, so this has to come before it is opened.
    site.answers.pickers = pickers
    // Nobody is signed in yet, so this ends at the sign-in page. Signing in leads to the home page
    // and not back here, hence the second visit below.
    await open('/tiktokstudio/upload')
    await page.locator('[name=username]').fill('@shop_a')
    await press('button.primary')
    await page.waitForSelector('[data-tt=NewHome_UserInfo_a]::-p-text(shop_a)')

    await open('/tiktokstudio/upload')
    const input = await page.waitForSelector('input[type=file]')
    await (input as ElementHandle<HTMLInputElement>).uploadFile(join(folder, 'áo thun.mp4'))
    // `>>>` reaches into the banner's shadow root, where an ordinary selector finds nothing.
    await press('tiktok-cookie-banner >>> button')
    await press('.react-joyride__tooltip button')
    await press('[role=dialog] button::-p-text(Cancel)')

    const editor = '[data-e2e=caption_container] [contenteditable]'
    await press(editor)
    // Empties the editor of whatever it holds, so that the caption can be compared as a whole.
    await page.keyboard.down('Control')
    await page.keyboard.press('a')
    await page.keyboard.up('Control')
    await page.keyboard.press('Backspace')
    // What comes too soon after that is lost.
    const write = () => page.keyboard.sendCharacter('Áo thun')
    const written = () => page.$eval(editor, ({ textContent }) => textContent)
    // Writes again until the text has stayed. The poll ends at the first success, as one more
    // would double the text.
    await expect.poll(() => write().then(written)).toBe('Áo thun')
    await page.keyboard.press('Enter')
    await page.keyboard.type('#sale')
    // Compares the whole text, so that a longer topic such as `sales` isn't pressed.
    await press('::-p-xpath(//*[@class="hash-tag-topic"][.="sale"])')

    await press('[data-e2e=video_visibility_container] [role=combobox]')
    await press('[role=option][data-value="2"]')
    await press('[data-e2e=advanced_settings_container] button')
    await press('[data-e2e=user_perm_container] label::-p-text(Comment)')
    await press('[data-e2e=disclose_content_container] [role=switch]')
    // Once disclosing is switched on, posting is blocked until a kind of content is chosen, as
    // happens next.
    await page.waitForSelector('[data-e2e=post_video_button][aria-disabled=true]')
    await press('label::-p-text(Your brand)')
    await press('[data-e2e=aigc_container] [role=switch]')
    await press('[role=dialog] button::-p-text(Turn on)')

    await press('[data-e2e=schedule_container] label::-p-text(Schedule)')
    await press('[role=dialog] button::-p-text(Allow)')
    const tomorrow = await page.evaluate(() => {
      const date = new Date()
      date.setDate(date.getDate() + 1)
      // Midnight is set first, which clears seconds and milliseconds as well. The second time is
      // therefore 21:35 exactly, and survives being sent in whole seconds.
      return { midnight: date.setHours(0, 0, 0, 0), time: date.setHours(21, 35) }
    })
    const { day, time, hour, minute, chosen } = PICKERS[pickers]
    await press(day)
    await page.waitForSelector('.days')
    const wanted = `[data-day="${tomorrow.midnight}"]`
    // On the last day of a month, tomorrow may not be among the days shown.
    if (!(await page.$(wanted))) await press('[data-month="1"]')
    await press(wanted)
    await press(time)
    await press(hour)
    await press(minute)
    await page.waitForSelector(chosen)

    await press('[data-e2e=post_video_button]')
    await press('[role=dialog] button::-p-text(Post now)')
    await page.waitForSelector('[data-tt=components_PostInfoCell_a]')
    // The latest post comes first. `allowReuse` wasn't touched, so it shows what the page starts
    // with.
    expect(site.posts()[0]).toMatchObject({
      username: 'shop_a',
      caption: 'Áo thun\n#sale',
      file: { size: VIDEO.length, sha256: createHash('sha256').update(VIDEO).digest('hex') },
      whoCanWatch: 'friends',
      allowComment: false,
      allowReuse: true,
      discloseContent: true,
      aiGenerated: true,
      scheduledFor: tomorrow.time,
    })
  },
)

test('keeps who is signed in, and shows a post to nobody but its user', async () => {
  // Opening the sign-in page is now enough to be signed in. The capitals show that posts of
  // `shop_a` are found all the same.
  site.answers.signIn = 'Shop_A'
  await open('/login')
  await open('/tiktokstudio/content')
  const link = await page.$eval(
    '[data-tt=components_PostInfoCell_a]',
    (post) => (post as HTMLAnchorElement).href,
  )
  // The sign-in outlasts the restart: cookies don't depend on the port, and the site's host name
  // is made from a key in its state.
  await service.stop()
  await start()
  await open('/tiktokstudio/content')
  expect(await page.$$('[data-tt=components_PostInfoCell_a]')).toHaveLength(site.posts().length)

  // The link was read before the restart, so it gets the port that the site has now.
  const opened = await service.addressForUser(
    link.replace(/:\d+/, `:${new URL(site.address).port}`),
  )
  expect(opened).not.toContain(site.hostname)
  const answers = [
    await fetch(opened),
    await fetch(opened),
    await fetch(`${service.address}/login`),
  ]
  // The address for the user works once and is then used up. The studio's own pages aren't found
  // at the service's address.
  expect(answers.map(({ status }) => status)).toEqual([200, 404, 404])
  expect(await answers[0]?.text()).toContain('Áo thun')

  // The browser still has its cookie, but no sign-in belongs to it any more.
  site.signOut('SHOP_A')
  await open('/tiktokstudio/content')
  expect(new URL(page.url()).pathname).toBe('/login')
})
