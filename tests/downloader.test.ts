/*
 * Downloads videos of a channel through the page and checks the files in the project's folder
 * against the films that were served. A local server stands in for two of the videos: one address
 * serves a whole film once and then half of it, the other stops halfway and leaves the answer
 * open. The test goes through a full download, one that is cut short, and one during which the
 * program is killed; after the restart the folder must hold the first two files and nothing else.
 * The order matters, since the server's answers are used up one by one.
 */
import { once } from 'node:events'
import { mkdtemp, readdir, readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { afterAll, expect, test } from 'vitest'
import { invoke, rootDir } from './support/application'
import { openedPage } from './support/browser'
import { startProgram } from './support/program'
import { PROJECT_NAME } from './support/project'
import { removeFolder } from './support/removeFolder'
import { signIn } from './support/signIn'

const film = await readFile(join(rootDir, 'resources/films/1.mp4'))
const half = film.subarray(0, film.length / 2)

/** The first film is whole only once. The other one never gets further than its half. */
const firstAnswers = [film, half]
const server = createServer(({ url }, response) => {
  // Ended in one go, the half is a complete answer with a length of its own, so nothing in the
  // transfer shows that the film is cut.
  if (url === '/first') response.end(firstAnswers.shift())
  else response.writeHead(200, { 'Content-Length': film.length }).write(half)
})
await once(server.listen(0, '127.0.0.1'), 'listening')
const site = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
afterAll(() => {
  server.close()
  // The unfinished answer holds its connection open, and close alone would wait for it.
  server.closeAllConnections()
})

/** Has the first and the third video of a channel come from there. */
async function replaceFilms(page: Page) {
  await page.setRequestInterception(true)
  // Once interception is on, a request waits until it is continued or answered, so those that
  // aren't meant have to be passed on here.
  page.on('request', async (request) => {
    const isAsked = request.method() === 'GET' && request.url().includes('/videos?')
    if (!isAsked) return request.continue()
    // Fetched by the test and not by the page, so this request isn't intercepted again.
    const answer = await fetch(request.url(), { headers: request.headers() })
    const { videos, ...others } = await answer.json()
    videos[0].playUrl = `${site}/first`
    videos[2].playUrl = `${site}/third`
    // The service's own headers aren't passed on, and without this one the page couldn't read an
    // answer from another origin.
    const headers = { 'Access-Control-Allow-Origin': '*' }
    await request.respond({ headers, body: JSON.stringify({ videos, ...others }) })
  })
}

/** Presses the first button or link with this text or name, as soon as it can be pressed. */
const press = (page: Page, text: string) =>
  page.waitForFunction(
    (text) => {
      // Disabled controls don't match, so the wait goes on until the control is enabled. Finding
      // and clicking happen in one step within the page, which leaves no time for it to be
      // replaced in between.
      const controls = document.querySelectorAll<HTMLElement>(
        'button:not(:disabled, [aria-disabled=true]), a',
      )
      const isMeant = ({ textContent, ariaLabel }: Element) =>
        textContent === text || ariaLabel === text
      const control = [...controls].find(isMeant)
      control?.click()
      return control !== undefined
    },
    {},
    text,
  )

test('videos of a channel arrive as they are served, and nothing stays of what comes only in part', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-channel-'))
  const userData = join(folder, 'user data')
  let { page, program } = await startProgram(userData)
  try {
    const address = await page.evaluate(() => api.serviceAddress)
    const addressForUser = async (url: string) => {
      await page.evaluate((url) => api.shell.openUrl(url), url)
      return (await openedPage(page.browser(), (opened) => opened.startsWith(url))).url()
    }
    await signIn({ page, service: { address, addressForUser } })
    const request = { name: PROJECT_NAME, parentPath: folder }
    const { id, dir = '' } = await invoke(page, 'create_project', request)
    const tool = `/projects/${id}/tiktok-downloader`
    // A folder that doesn't exist yet counts as empty.
    const saved = () => readdir(join(dir, 'tiktok-downloads/shop')).catch(() => [])

    await replaceFilms(page)
    await page.goto(new URL(tool, page.url()).href)
    await page.locator('#tiktok-username').fill('@shop')
    await press(page, 'Find channel')
    for (const number of [1, 2]) await press(page, `Sample ${number}`)
    await press(page, 'Download selected (2)')
    await press(page, 'Agree')
    await page.waitForSelector('::-p-text(Use the 2 downloaded videos in:)')
    // Sorted, so that the name at index 0 belongs to film 1 and the one at index 1 to film 2;
    // expectWhole relies on this.
    const names = (await saved()).sort()
    expect(names).toEqual([
      expect.stringMatching(/^Sample 1-\d+.mp4$/),
      expect.stringMatching(/^Sample 2-\d+.mp4$/),
    ])
    const expectWhole = async () => {
      for (const [index, name] of names.entries()) {
        const served = await readFile(join(rootDir, `resources/films/${index + 1}.mp4`))
        expect(served.equals(await readFile(join(dir, 'tiktok-downloads/shop', name)))).toBe(true)
      }
    }
    await expectWhole()

    // The second request for this video gets the half. The download must fail, and the file saved
    // before must stay as it was.
    await press(page, 'Sample 1')
    await press(page, 'Download selected (1)')
    await press(page, 'Agree')
    await page.waitForSelector("::-p-text(TikTok didn't send the whole video)")
    await expectWhole()

    await press(page, 'Sample 3')
    await press(page, 'Download selected (1)')
    await press(page, 'Agree')
    await press(page, 'Video Editing')
    await expect.poll(saved).toHaveLength(3)
    const list = join(dir, '.drafts/tiktok-downloads.json')
    // The kill has to wait until the download is on record as well as on disk, because the next
    // start is expected to show it as cancelled.
    await expect.poll(() => readFile(list, 'utf8')).toContain('"downloading"')
    program.kill('SIGKILL')
    // The next start uses the same user data, so the first process has to be gone.
    await once(program, 'exit')

    ;({ page, program } = await startProgram(userData))
    await page.goto(new URL(tool, page.url()).href)
    await page.waitForSelector('#tiktok-downloads ::-p-text(Cancelled)')
    await expect.poll(async () => (await saved()).sort()).toEqual(names)
  } finally {
    program.kill('SIGKILL')
    await removeFolder(folder)
  }
})
