/*
 * Starts the program without a display and drives the printed address from a separately launched
 * browser. One tab opens the full address and a second one just its origin, and both then serve
 * the steps that follow: opening web pages, an outdated key, picking a file, and taking the work
 * over from each other. The order matters, as later steps use the state in which earlier ones left
 * the tabs.
 */
import { spawn } from 'node:child_process'
import { mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ElementHandle } from 'puppeteer-core'
import { expect, test } from 'vitest'
import { rootDir } from './support/application'
import { launchBrowser, openedPage, patient } from './support/browser'
import { removeFolder } from './support/removeFolder'

test.runIf(process.platform === 'linux')(
  'without a display, any browser that is handed the address shows the page',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'quorvane-other-'))
    // The user data lies inside the temporary folder, so removing that folder at the end clears it
    // as well.
    const program = spawn('node', ['scripts/start.cjs', `--user-data=${folder}/data`], {
      cwd: rootDir,
      env: { ...process.env, DISPLAY: '', WAYLAND_DISPLAY: '' },
    })
    const browser = await launchBrowser()
    try {
      // The address is known once the program prints it; output without one is passed over, and
      // the wait goes on.
      const address = await new Promise<string>((resolve) => {
        program.stdout.on('data', (text) => {
          const found = /http:\S+/.exec(String(text))
          if (found) resolve(found[0])
        })
      })
      const page = patient(await browser.newPage())
      await page.goto(address)
      expect(await page.evaluate(() => api.ping())).toBe('pong')
      await page.reload()
      expect(await page.evaluate(() => api.ping())).toBe('pong')

      const { origin } = new URL(address)
      const secondTab = patient(await browser.newPage())
      // The origin carries neither the path nor the fragment of the printed address, so this tab
      // must get in without them.
      await secondTab.goto(origin)
      expect(await secondTab.evaluate(() => api.ping())).toBe('pong')
      expect(await browser.cookies()).toEqual([]) // servers on other ports would get them

      // There may be no other browser, so web pages open beside the page.
      const opened = openedPage(browser, (url) => url.endsWith('/terms'))
      // The wait for the new page is already set up here, so a page that opens quickly is not
      // missed.
      await page.evaluate(() => api.shell.openUrl(`${api.serviceAddress}/terms`))
      await opened

      // With the key of an earlier run the page says what to do, and the good key stays.
      await secondTab.goto(`${origin}/start#key=old`)
      // The '>>>' makes the search go into shadow roots too.
      await secondTab.waitForSelector('>>> ::-p-text(Hãy mở địa chỉ)')
      await secondTab.goto(origin)
      expect(await secondTab.evaluate(() => api.ping())).toBe('pong')

      // This browser tells no paths, so the host keeps a copy.
      const clip = join(folder, 'áo thun.mp4')
      await writeFile(clip, 'the clip')
      // The title carries the path out of the page, where the test can poll it after the change
      // event.
      await page.evaluate(() => {
        const input = Object.assign(document.createElement('input'), { type: 'file', id: 'picker' })
        input.onchange = () => {
          document.title = api.getPathForFile(input.files?.[0] as File)
        }
        document.body.append(input)
      })
      await ((await page.$('#picker')) as ElementHandle<HTMLInputElement>).uploadFile(clip)
      await expect.poll(() => page.title()).toMatch(/áo thun\.mp4$/)
      const copy = await page.title()
      // The path must differ from the picked file while the name and the content stay the same.
      expect(copy).not.toBe(clip)
      expect(await readFile(copy, 'utf8')).toBe('the clip')

      // Only one of the tabs works, and the user chooses which.
      for (const [tab, other] of [
        [secondTab, page],
        [page, secondTab],
      ] as const) {
        // The second round swaps the roles, so the tab that was just put aside has to get the work
        // back. A tab in the background may draw no frames, and the click waits for a button that
        // has stopped moving.
        await tab.bringToFront()
        await tab.locator('::-p-text(ở đây)::-p-aria([role="button"])').click()
        await other.waitForSelector('::-p-text(Dùng lại ở đây)')
      }
    } finally {
      // The browser and the program end before their folder is removed.
      await browser.close()
      program.kill()
      await removeFolder(folder)
    }
  },
)
