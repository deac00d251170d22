/*
 * Follows a saved title design with a picture to a second project and then to another member of
 * the team. The first half works in one app: the design is saved as shared, opened in the other
 * project, and exported while the service is stopped. The second half adds a user to the service's
 * stored state, starts the service again on the same port, and opens the design with that user's
 * token.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { enqueueWrite, readFileGraceful } from '../host/lib/atomicFile'
import { startService } from '../service/service'
import { digestOf } from '../service/session'
import { newAccount, type ServiceState } from '../service/state'
import { invoke, rootDir, startApplication } from './support/application'
import { ffmpeg, whitePixels, x264 } from './support/clips'
import { openExportWorkflow } from './support/exportWorkflow'

let app: Awaited<ReturnType<typeof startApplication>>
/**
 * Stays undefined when the test fails before the restart, so the cleanup has to allow for that.
 */
let nextService: Awaited<ReturnType<typeof startService>> | undefined
beforeAll(async () => {
  app = await startApplication()
})
afterAll(async () => {
  await nextService?.stop()
  await app.stop()
})

/** Starts the service once more at its address, with another user in the team of the first. */
async function restartWithTeammate(token: string) {
  // The service has to be stopped by now: its state file is edited here, and its port is taken
  // again below.
  const folder = join(app.userData, 'service')
  const file = join(folder, 'state.json')
  const state: ServiceState = JSON.parse(await readFile(file, 'utf8'))
  const [owner] = state.accounts
  // Taking over the teams of the first account is what makes this user see designs shared there.
  const teammate = { ...newAccount('Minh'), teams: owner?.teams ?? [] }
  // The state holds only a digest of the token; the app is given the token itself later.
  const session = { tokenDigest: digestOf(token), userId: teammate.user.id }
  const accounts = [...state.accounts, teammate]
  const sessions = [...state.sessions, session]
  await writeFile(file, JSON.stringify({ ...state, accounts, sessions }))
  // The running app keeps the address it was started with, so the new service must listen on the
  // same port.
  const port = Number(new URL(app.service.address).port)
  nextService = await startService({
    resourcesDir: join(rootDir, 'resources'),
    publishedDir: rootDir,
    kept: { folder, port, read: readFileGraceful, write: enqueueWrite },
  })
}

test('a design goes to other projects with its picture, and to the team', async () => {
  const { page, folder } = app
  const [clip, logo] = [join(folder, 'clip.mp4'), join(folder, 'logo.png')]
  await ffmpeg('-f', 'lavfi', '-i', 'color=black:s=180x320:d=1.5', ...x264, clip)
  await ffmpeg('-f', 'lavfi', '-i', 'color=white:s=400x400', '-frames:v', '1', logo)
  const { press, sees, drop } = await openExportWorkflow(app, 'title-workflow')
  await drop([clip])
  await press('Design title')
  app.answers.openDialog.push([logo])
  await press('Add image')
  await press('Save as template')
  await page.locator('[role=dialog] input[placeholder^=E]').fill('Logo')
  await page.locator('[role=switch]').click()
  await press('Save')
  await page.waitForSelector('[role=switch]', { hidden: true })

  const other = await invoke(page, 'create_project', { name: 'Other', parentPath: folder })
  const otherPage = new URL(`/projects/${other.id}/title-workflow`, page.url()).href
  await page.goto(otherPage)
  await drop([clip])
  await press('Design title')
  await press('Saved')
  await page.locator('::-p-text(Shared)').click()
  await sees('logo.png')
  await page.locator('[role=dialog] textarea').fill('I')
  // The export below has to manage with what the app already holds, picture included, as the
  // service no longer answers.
  await app.service.stop()
  await press('Close')
  await press('Export videos')
  await sees('Created 1/1 video')
  const made = join(other.dir ?? '', 'title-card/clip-title-card.mp4')
  // The clip is black throughout, so white in the result can only come from the design.
  expect((await whitePixels(made)).length).toBeGreaterThan(200_000)

  await restartWithTeammate('of Minh')
  // From here on the app's requests carry the token of the new user; loading the page again makes
  // it start over with it.
  await page.evaluate((token) => api.secrets.save(token), 'of Minh')
  await page.goto(otherPage)
  await press('Design title')
  await press('Saved')
  await sees('By Lan')
})
