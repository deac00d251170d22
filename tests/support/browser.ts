import puppeteer, { type Browser, type Page } from 'puppeteer-core'
import { inject } from 'vitest'
import { findBrowser } from '../../host/shell/findBrowser'

const timeout = inject('longestWaitMs')
const limits = { timeout, protocolTimeout: timeout }

/** Gives all that waits in this page the time of every other test. */
export function patient(page: Page) {
  page.setDefaultTimeout(timeout)
  return page
}

/** A browser without a window that is not the application's own. */
export async function launchBrowser() {
  const args = process.getuid?.() === 0 ? ['--no-sandbox'] : []
  return puppeteer.launch({ ...limits, executablePath: findBrowser(), args })
}

/** The browser that has noted its address, as an application's own does in its profile. */
export const connectToBrowser = (browserWSEndpoint: string) =>
  puppeteer.connect({ ...limits, browserWSEndpoint, defaultViewport: null })

/** The page of this kind of address, as soon as something opens it. */
export async function openedPage(browser: Browser, isWanted: (url: string) => boolean) {
  const target = await browser.waitForTarget((opened) => isWanted(opened.url()), limits)
  const page = await target.page()
  if (!page) throw new Error(`${target.url()} is no page.`)
  return patient(page)
}
