/*
 * Goes through the first start of the application, from the greeting to signing in, and then
 * starts it again on the same data. In between it checks how the token is kept: the page can load
 * it, but neither the page's local storage nor a file in the data folder holds it in the clear.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { expect, test } from 'vitest'
import { startHost } from '../host/main'
import * as service from '../service/service'
import { connectToPage, rootDir, startApplication } from './support/application'
import { openedPage } from './support/browser'

const press = (page: Page, text: string) => page.locator(`::-p-text(${text})`).click()
const sees = (page: Page, title: string) => page.waitForSelector(`h1::-p-text(${title})`)
const stored = (page: Page) => page.evaluate(() => JSON.stringify({ ...localStorage }))

/** The files in which a text lies in the clear. */
async function filesWith(text: string, folder: string) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  // A file that can't be read, perhaps because it has just vanished, counts as not having the
  // text.
  const holds = async (path: string) =>
    (await readFile(path).catch(() => '')).includes(text) ? [path] : []
  const files = entries.filter((entry) => entry.isFile())
  return (
    await Promise.all(files.map(({ parentPath, name }) => holds(join(parentPath, name))))
  ).flat()
}

test('the first start greets and signs in with one press in the browser; the next goes home', async () => {
  // Without a display, the approval page opens in a window of the application's own browser.
  const app = await startApplication({ ownDesktop: true })
  try {
    const { page } = app
    await sees(page, 'Chào mừng đến với Quorvane')
    await press(page, 'English')
    await sees(page, 'Welcome to Quorvane')
    await press(page, 'Next')
    await press(page, 'Get Started')
    await press(page, 'Sign in with Google')
    const approval = await openedPage(page.browser(), (url) => url.includes('/sign-in/'))
    // The approval page is an ordinary web page and must not get the interface that the
    // application gives its own page.
    expect(await approval.evaluate(() => 'api' in globalThis)).toBe(false)
    await approval.locator('button[value=allow]').click()
    await sees(page, 'Overview')

    const token = await page.evaluate(() => api.secrets.load())
    // At least 32 characters. A token that is missing fails here, before the searches below would
    // have nothing to look for.
    expect(token).toMatch(/.{32}/)
    expect(await stored(page)).not.toContain(token)
    // Quitting comes before the search, so that what is written on the way out is searched too.
    await app.quit()
    expect(await filesWith(token ?? '', app.userData)).toEqual([])

    // The same arguments lead to the same data folder, so this start finds the language and the
    // token of the first.
    const again = await startHost({ rootDir, args: app.args, service })
    const next = await connectToPage(app.userData)
    await sees(next.page, 'Overview')
    expect(await stored(next.page)).toContain('"quorvane:language":"en"')
    next.browser.disconnect()
    await again?.quit()
  } finally {
    await app.stop()
  }
})
