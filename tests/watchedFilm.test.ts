/*
 * Makes a one-minute film whose file doesn't state its length, drops it on a pool of the video
 * workflow and opens it in the player. The test passes once the player knows the length all the
 * same.
 */
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { invoke, startApplication } from './support/application'
import { ffmpeg } from './support/clips'
import { dropFiles } from './support/dropFiles'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
})
afterAll(() => app.stop())

test('a film that tells no length can be watched from any place', async () => {
  const { page, folder } = app
  const { id } = await invoke(page, 'create_project', { name: 'Live', parentPath: folder })
  await page.goto(new URL(`/projects/${id}/video-workflow`, page.url()).href)
  await page.locator('::-p-text(Got it)').click()
  const pool = await page.waitForSelector('.react-flow__node[data-id=vOpen]')
  const { x = 0, y = 0 } = (await pool?.boundingBox()) ?? {}
  const film = join(folder, 'film.webm')
  // Sixty seconds at ten frames each and 16 by 16 pixels: long enough to seek in, yet quick to
  // encode.
  const minute = 'testsrc=s=16x16:r=10:d=60'
  await ffmpeg('-f', 'lavfi', '-i', minute, '-c:v', 'libvpx', '-live', '1', film)
  await dropFiles(page, [film], { x: x + 100, y: y + 100 })
  const play = await pool?.waitForSelector('button[aria-label^=Play]')
  await play?.evaluate((button) => (button as HTMLElement).click())
  const video = await page.waitForSelector('[role=dialog] video')
  await video?.evaluate((player) => player.pause()) // at its end, it would learn the length in any case
  const lengthOf = () => page.$eval('[role=dialog] video', ({ duration }) => duration)
  // With 0 digits the value must lie within half a second of 60; the Infinity of an unknown length
  // doesn't pass.
  await expect.poll(lengthOf).toBeCloseTo(60, 0)
})
