/*
 * Drives the TikTok commands inside the test process, against the site that the local service
 * offers and with a real browser for the account. beforeAll builds the folder, service, site and
 * runtime and hands the commands a host made of just the parts they use here. The test signs an
 * account in, posts a video, and asks for the account's posts while the upload is still being
 * answered. It steers the site through site.answers, which the site consults when a request comes
 * in, so an answer has to be set before the command that needs it.
 */
import { mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, inject, test, vi } from 'vitest'
import { defaultPostSettings } from '../common/tiktok'
import type { Host } from '../host/commands/room'
import { tiktokRows } from '../host/commands/tiktok/rows'
import { enqueueWrite, readFileGraceful } from '../host/lib/atomicFile'
import { makeRuntime } from '../host/runtime'
import { findBrowser } from '../host/shell/findBrowser'
import { startService } from '../service/service'
import { connectToBrowser, openedPage } from './support/browser'
import { recordingDesktop } from './support/recordingDesktop'
import { removeFolder } from './support/removeFolder'
import { signIn } from './support/signIn'

let folder: string
let service: Awaited<ReturnType<typeof startService>>
let site: Awaited<ReturnType<typeof service.tiktok>>
let runtime: ReturnType<typeof makeRuntime>
let rows: ReturnType<typeof tiktokRows>
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-posts-'))
  const kept = { folder, port: 0, read: readFileGraceful, write: enqueueWrite }
  service = await startService({ resourcesDir: folder, publishedDir: folder, kept })
  site = await service.tiktok()
  const folders = {
    resourcesDir: folder,
    appDataDir: folder,
    downloadDir: folder,
    assetsDir: folder,
  }
  runtime = makeRuntime(folders)
  // The cast to Host below hides from the compiler what is left out here. A command that starts to
  // use another member finds undefined when it runs.
  const host: Partial<Host> = {
    runForPage: runtime.runPromise,
    runToEnd: runtime.runPromise,
    folders,
    desktop: recordingDesktop().desktop,
    tiktokSite: async () => site.address,
    display: true,
    quitting: new AbortController().signal,
    sender: () => () => {},
  }
  rows = tiktokRows(host as Host)
})
afterAll(async () => {
  // The folder goes last, since the service was told to keep its data there.
  await runtime.dispose()
  await service.stop()
  await removeFolder(folder)
})

/** Has accounts opened in a browser whose windows only a test can see. */
async function hideWindows() {
  const program = join(folder, 'browser')
  const args = '--headless --remote-debugging-port=0'
  // exec puts the browser in the place of the shell, so the process that was started is the
  // browser itself. "$@" hands on the arguments of the caller, and the mode makes the script
  // executable.
  await writeFile(program, `#!/bin/sh\nexec '${findBrowser()}' ${args} "$@"\n`, { mode: 0o755 })
  vi.stubEnv('TIKTOK_CHROME_PATH', program)
}

/** An earlier browser of the account may have left its address. */
const browserOf = (userDataDir: string) =>
  vi.waitFor(
    async () => {
      // The file holds the port on its first line and a path on its second. Without the line
      // break, 9222 and /devtools/browser/x join into 9222/devtools/browser/x. A missing file or a
      // refused connection throws, and waitFor tries again.
      const noted = await readFile(join(userDataDir, 'DevToolsActivePort'), 'utf8')
      return connectToBrowser(`ws://127.0.0.1:${noted.replace('\n', '')}`)
    },
    { timeout: inject('longestWaitMs') },
  )

// The browser is started through a shell script, which Windows can't run.
test.skipIf(process.platform === 'win32')(
  'the user sees what an account has posted before it posts the next video',
  async () => {
    await hideWindows()
    const userDataDir = await rows['tiktok:profile_create_dir']({ profileId: 'a' })
    const account = { userDataDir, proxy: null }
    site.answers.signIn = 'shop_a'
    await rows['tiktok:profile_login'](account)

    // No page is needed for the token that signIn returns, so its evaluate does nothing.
    const page = { evaluate: async () => {} } as unknown as Page
    const session = { token: await signIn({ service, page }), apiBaseUrl: service.address }
    const videoPath = join(folder, 'a.mp4')
    await writeFile(videoPath, 'a video')
    const job = {
      ...account,
      profileId: 'a',
      tiktokUsername: 'shop_a',
      videoPath,
      caption: 'Áo dài',
      settings: defaultPostSettings(),
    }
    // Each call is a job of its own, so the second one isn't taken for a repeat of the first.
    const post = () => rows['tiktok:upload_start']({ ...job, jobId: crypto.randomUUID() }, session)
    const show = () => rows['tiktok:profile_show_posts']({ ...account, language: 'vi' })

    const answers: Promise<void>[] = []
    site.answers.upload = () => {
      // The promise is kept and not awaited, as waiting here would hold up the answer to the
      // upload.
      answers.push(show())
      return 'uploaded'
    }
    await post()
    // By now the posts asked for during the upload have the account's browser, so a second upload
    // is refused.
    await expect(post()).rejects.toMatchObject({ name: 'TikTokProfileLocked' })

    const browser = await browserOf(userDataDir)
    const list = await openedPage(browser, (url) => url.endsWith('/content?lang=vi'))
    await list.locator('::-p-text(Delete)').click()
    await list.waitForSelector('::-p-text(No posts yet)')
    expect(site.posts()).toEqual([])

    await list.locator('::-p-text(Home)').click()
    await list.waitForSelector('::-p-text(shop_a)')
    // The window is still open, now at another page. The same tab has to come back to the list.
    answers.push(show())
    await list.waitForSelector('::-p-text(No posts yet)')
    await list.close()
    await Promise.all(answers)

    site.signOut('shop_a')
    await expect(show()).rejects.toMatchObject({ name: 'TikTokLoginExpired' })
  },
)
