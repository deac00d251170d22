import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { expect, test } from 'vitest'
import { invoke } from './support/application'
import { aFile } from './support/drive'
import { startProgram } from './support/program'
import { signIn } from './support/signIn'

/** Asks the service for a path of the Drive; with a body, it posts that. */
const ask = (page: Page, path: string, body?: object) =>
  page.evaluate(
    async (path, body) => {
      const answer = await fetch(`${api.serviceAddress}/server/drive/${path}`, {
        method: body ? 'POST' : 'GET',
        headers: { Authorization: `Bearer ${await api.secrets.load()}` },
        body: body && JSON.stringify(body),
      })
      return answer.json()
    },
    path,
    body,
  )

/** Connects a Drive on the page that the application opens for it. */
async function connect(page: Page) {
  const { url } = await ask(page, 'connect?origin=desktop')
  const answered = page.evaluate(() => new Promise((resolve) => api.on('drive:callback', resolve)))
  await page.evaluate((url) => api.shell.openUrl(url), url)
  const target = await page.browser().waitForTarget((opened) => opened.url() === url)
  const consent = await target.page()
  await consent?.locator('input[type=email]').fill('lan@example.com')
  await consent?.locator('button[value=allow]').click()
  expect(await answered).toEqual({ status: 'connected', pickedFileIds: [] })
}

test('a backup goes on where it was when the application was killed, and is stored once', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-backup-'))
  const filePath = join(folder, 'áo thun.mp4')
  const film = randomBytes(50e6)
  await writeFile(filePath, film)
  const userData = join(folder, 'user data')
  const file = aFile('one', film.length)
  let { page, program } = await startProgram(userData)
  try {
    const address = await page.evaluate(() => api.serviceAddress)
    await signIn({ page, service: { address } })
    await connect(page)

    const first = await ask(page, 'upload-session', file)
    const begun = page.evaluate(
      () => new Promise((resolve) => api.on('drive:upload-progress', resolve)),
    )
    invoke(page, 'drive:upload_file', { ...first, filePath }).catch(() => {})
    expect(await begun).toMatchObject({ filePath, total: film.length })
    program.kill('SIGKILL')
    await once(program, 'exit')

    ;({ page, program } = await startProgram(userData))
    const next = await ask(page, 'upload-session', file)
    const driveFileId = await invoke(page, 'drive:upload_file', { ...next, filePath })
    await ask(page, 'complete', { ...file, driveFileId, error: null })

    const drive = join(userData, 'service/drive')
    expect(await readdir(drive)).toEqual([driveFileId])
    expect((await readFile(join(drive, driveFileId))).equals(film)).toBe(true)
    expect((await ask(page, 'items')).items).toMatchObject([{ status: 'uploaded' }])
    expect(await ask(page, 'upload-session', file)).toMatchObject({ alreadyUploaded: true })
  } finally {
    program.kill('SIGKILL')
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  }
})
