/*
 * Kills the application in the middle of a backup to Drive and checks that the next start finishes
 * it without storing the file twice. The page's own token and service address are used for
 * requests, so signing in comes first, then connecting the Drive, then marking the file as
 * unfinished in the page's storage. Both runs share one user data folder, which also holds the
 * stored copy that is compared at the end.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, readdir, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { expect, test } from 'vitest'
import { openedPage } from './support/browser'
import { startProgram } from './support/program'
import { removeFolder } from './support/removeFolder'
import { signIn } from './support/signIn'

/** Asks the service as the application's page does. */
const ask = (page: Page, path: string) =>
  page.evaluate(async (path) => {
    const answer = await fetch(`${api.serviceAddress}/server/${path}`, {
      headers: { Authorization: `Bearer ${await api.secrets.load()}` },
    })
    return answer.json()
  }, path)

/** Opens the page as the application does. */
async function openInBrowser(page: Page, address: string) {
  await page.evaluate((url) => api.shell.openUrl(url), address)
  return openedPage(page.browser(), (opened) => opened.startsWith(address))
}

/** Connects a Drive on the page that the application opens for it. */
async function connect(page: Page) {
  const { url } = await ask(page, 'drive/connect?origin=desktop')
  // Begins to listen before the consent page is opened, so the callback can't come too early. It
  // is awaited after the consent.
  const answered = page.evaluate(() => new Promise((resolve) => api.on('drive:callback', resolve)))
  const consent = await openInBrowser(page, url)
  await consent.locator('input[type=email]').fill('lan@example.com')
  await consent.locator('button[value=allow]').click()
  expect(await answered).toEqual({ status: 'connected', pickedFileIds: [] })
}

test('a backup goes on by itself when the application was killed, and is stored once', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-backup-'))
  const filePath = join(folder, 'áo thun.mp4')
  // Random bytes don't repeat, so a part that was left out, doubled or put in the wrong place
  // would show in the comparison.
  const film = randomBytes(100e6)
  await writeFile(filePath, film)
  const userData = join(folder, 'user data')
  let { page, program } = await startProgram(userData)
  try {
    const address = await page.evaluate(() => api.serviceAddress)
    const addressForUser = async (url: string) => (await openInBrowser(page, url)).url()
    await signIn({ page, service: { address, addressForUser } })
    await connect(page)
    const { user } = await ask(page, 'auth/get-session')
    await page.evaluate(
      (userId, path) => {
        localStorage.setItem('quorvane:drive-auto-backup', 'true')
        // The key contains the user's id, which is why the session is asked for first. The reload
        // lets the page start with these entries.
        localStorage.setItem(`quorvane:drive-unfinished:${userId}`, JSON.stringify([path]))
      },
      user.id,
      filePath,
    )
    await page.reload()
    // Looks at each change of the page, for the upload is soon over.
    const isUnderWay = () => /thun.mp4 - [1-9]/.test(document.body.textContent ?? '')
    // The pattern wants a digit from 1 to 9 after the name, so an upload that still stands at 0
    // doesn't count as under way.
    await page.waitForFunction(isUnderWay, { polling: 'mutation' })
    program.kill('SIGKILL')
    await once(program, 'exit')

    ;({ page, program } = await startProgram(userData))
    await page.waitForSelector('::-p-text(1 trial copy on this computer)')
    const { items } = await ask(page, 'drive/items')
    expect(items).toMatchObject([{ file_name: 'áo thun.mp4', status: 'uploaded' }])
    const drive = join(userData, 'service/drive')
    // Exactly one file may be there; a second upload under another id would make the list longer.
    expect(await readdir(drive)).toEqual([items[0].drive_file_id])
    expect((await readFile(join(drive, items[0].drive_file_id))).equals(film)).toBe(true)
  } finally {
    // By now this is the second process, unless the test failed before the restart.
    program.kill('SIGKILL')
    await removeFolder(folder)
  }
})
