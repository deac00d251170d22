import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, ElementHandle, Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { enqueueWrite, readFileGraceful } from '../../host/lib/atomicFile'
import { launchBrowser, patient } from '../../tests/support/browser'
import { startService } from '../service'

let folder: string
let service: Awaited<ReturnType<typeof startService>>
let site: Awaited<ReturnType<typeof service.tiktok>>
let browser: Browser
let page: Page
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-tiktok-'))
  await writeFile(join(folder, 'áo thun.mp4'), 'a video')
  service = await startService({
    resourcesDir: folder,
    publishedDir: folder,
    kept: { folder, port: 0, read: readFileGraceful, write: enqueueWrite },
  })
  site = await service.tiktok()
  browser = await launchBrowser()
  page = patient(await browser.newPage())
})
afterAll(async () => {
  await browser.close()
  await service.stop()
  await rm(folder, { recursive: true })
})

const open = (path: string) => page.goto(new URL(path, site.address).href)

/** Presses what has this text as soon as it is there and nothing covers it. */
const press = (selector: string) => page.locator(selector).click()

async function signIn(username: string) {
  site.answers.signIn = username
  await open('/login')
  await page.waitForSelector(`[data-tt=NewHome_UserInfo_a]::-p-text(${username})`)
}

async function upload() {
  await open('/tiktokstudio/upload?lang=en')
  const input = await page.waitForSelector('input[type=file]')
  await (input as ElementHandle<HTMLInputElement>).uploadFile(join(folder, 'áo thun.mp4'))
}

const DATES = {
  new: async (day: Date) => {
    await press('[aria-label="Select date"]')
    await press(`.DatePicker__day:not([data-disabled=true])::-p-text(${day.getDate()})`)
    await press('[aria-label="Select time"]')
    await press('[aria-label="Hours 21"]')
    await press('[aria-label="Minutes 35"]')
  },
  old: async (day: Date) => {
    await press('.scheduled-picker input:last-child')
    await press(`.day.valid::-p-text(${day.getDate()})`)
    await press('.scheduled-picker input:first-child')
    await press('.tiktok-timepicker-left::-p-text(21)')
    await press('.tiktok-timepicker-right::-p-text(35)')
  },
}

test('posts what its page was filled in with', async () => {
  await open('/tiktokstudio/upload?lang=en')
  expect(new URL(page.url()).pathname).toBe('/login')
  await signIn('shop_a')
  await upload()
  await press('tiktok-cookie-banner >>> button')
  await press('.react-joyride__tooltip button')
  await press('[role=dialog] button::-p-text(Cancel)')

  await press('[data-e2e=schedule_container] ::-p-text(Schedule)')
  await press('[role=dialog] button::-p-text(Allow)')
  const day = new Date()
  await DATES.new(day)

  await press('[data-e2e=post_video_button]')
  await press('[role=dialog] button::-p-text(Post now)')
  await page.waitForSelector('[data-tt=components_PostInfoCell_a]')
})
