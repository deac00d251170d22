import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import puppeteer, { type Page } from 'puppeteer-core'
import { vi } from 'vitest'
import type { ChannelArgs, ChannelName, ChannelResult } from '../../common/channels'
import { startHost } from '../../host/main'
import { startReleases, startService } from '../../service/service'
import { recordingDesktop } from './recordingDesktop'

export const rootDir = join(import.meta.dirname, '../..')

export async function freePort() {
  const server = createServer()
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const address = server.address()
  await new Promise((resolve) => server.close(resolve))
  return typeof address === 'object' && address ? address.port : 0
}

/** The page of an application that was started, or is just starting, with this debugging port. */
export async function connectToPage(devtoolsPort: number) {
  const browserURL = `http://127.0.0.1:${devtoolsPort}`
  return vi.waitFor(
    async () => {
      const browser = await puppeteer.connect({ browserURL, defaultViewport: null })
      const [page] = await browser.pages()
      if (page && (await page.evaluate(() => 'api' in globalThis))) return { browser, page }
      browser.disconnect()
      throw new Error('The application shows no page.')
    },
    { timeout: 30_000, interval: 50 },
  )
}

/** Makes a request as the page's own code does. */
export const invoke = <Name extends ChannelName>(
  page: Page,
  channel: Name,
  ...args: ChannelArgs<Name>
) =>
  page.evaluate((name, given) => api.invoke(name, ...(given as never)), channel, args) as Promise<
    ChannelResult<Name>
  >

/**
 * The whole application without a window, on a data folder of its own. Its dialogs are answered by
 * the test, or with `ownDesktop` as on a computer without a display.
 */
export async function startApplication({ ownDesktop = false } = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-app-'))
  const userData = join(folder, 'user data')
  const devtoolsPort = await freePort()
  const recorder = recordingDesktop()
  let service: Awaited<ReturnType<typeof startService>> | undefined
  const args = ['--headless', `--user-data=${userData}`, `--devtools-port=${devtoolsPort}`]
  const application = await startHost({
    rootDir,
    args,
    service: {
      startReleases,
      startService: async (options) => {
        service = await startService(options)
        return service
      },
    },
    desktop: ownDesktop ? undefined : recorder.desktop,
  })
  if (!application || !service) throw new Error('Another application runs on this data folder.')
  const { browser, page } = await connectToPage(devtoolsPort)
  return {
    ...application,
    ...recorder,
    service,
    folder,
    userData,
    args,
    page,
    async stop() {
      browser.disconnect()
      await application.quit()
      await rm(folder, { recursive: true, force: true })
    },
  }
}
