import { mkdtemp, readFile } from 'node:fs/promises'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { inject, vi } from 'vitest'
import type { ChannelArgs, ChannelName, ChannelResult } from '../../common/channels'
import { startHost } from '../../host/main'
import { findBrowser, profileFolder } from '../../host/shell/findBrowser'
import { startReleases, startService } from '../../service/service'
import { connectToBrowser, patient } from './browser'
import { recordingDesktop } from './recordingDesktop'
import { removeFolder } from './removeFolder'

export const rootDir = join(import.meta.dirname, '../..')

export async function freePort() {
  const server = createServer()
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const address = server.address()
  await new Promise((resolve) => server.close(resolve))
  return typeof address === 'object' && address ? address.port : 0
}

/** Start an application without a window, whose page `connectToPage` finds. */
export const headlessArgs = (userData: string) => [
  '--headless',
  `--user-data=${userData}`,
  '--devtools-port=0', // the browser finds a free one itself
]

/** The page of an application that was started, or is just starting, on this data folder. */
export async function connectToPage(userData: string) {
  const profile = profileFolder(findBrowser() ?? '', userData)
  return vi.waitFor(
    async () => {
      const noted = await readFile(join(profile, 'DevToolsActivePort'), 'utf8')
      const browser = await connectToBrowser(`ws://127.0.0.1:${noted.replace('\n', '')}`)
      const [page] = await browser.pages()
      // Until then, the application may load a slow page again.
      const isLoaded = () => 'api' in globalThis && document.readyState === 'complete'
      if (page && (await page.evaluate(isLoaded))) {
        return { browser, page: patient(page) }
      }
      browser.disconnect()
      throw new Error('The application shows no page.')
    },
    { timeout: inject('longestWaitMs') },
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
 * the test, or with `ownDesktop` as on a computer without a display. `root` is where it is installed.
 */
export async function startApplication({ ownDesktop = false, root = rootDir } = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-app-'))
  const userData = join(folder, 'user data')
  const recorder = recordingDesktop()
  let service: Awaited<ReturnType<typeof startService>> | undefined
  const args = headlessArgs(userData)
  const application = await startHost({
    rootDir: root,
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
  const { browser, page } = await connectToPage(userData)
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
      await removeFolder(folder)
    },
  }
}
