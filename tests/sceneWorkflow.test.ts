import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readTracks } from '../host/lib/media/tracks'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { dropFiles } from './support/dropFiles'
import { PROJECT_NAME } from './support/project'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
let saved: string
beforeAll(async () => {
  app = await startApplication()
  const request = { name: PROJECT_NAME, parentPath: app.folder }
  const { id, dir = '' } = await invoke(app.page, 'create_project', request)
  saved = join(dir, 'edited-videos')
  await Promise.all([makeVideos(), signIn(app)])
  await app.page.goto(new URL(`/projects/${id}/scene-workflow`, app.page.url()).href)
})
afterAll(() => app.stop())

const source = (name: string) => join(app.folder, name)

/** One with three shots, and one with a single one. */
async function makeVideos() {
  const shots = ['testsrc=d=2:', 'mandelbrot=', 'smptebars=d=1.5:']
  const sources = shots.flatMap((shot) => ['-f', 'lavfi', '-i', `${shot}s=160x90:r=30`])
  const oneAfterAnother = '[1]trim=duration=3[middle];[0][middle][2]concat=n=3'
  await ffmpeg(...sources, '-filter_complex', oneAfterAnother, ...x264, source('Live.mp4'))
  await ffmpeg('-f', 'lavfi', '-i', 'testsrc=d=1:s=160x90:r=30', ...x264, source('Shop.mp4'))
}

/** Presses what has this text or name, wherever on the canvas it is. */
async function press(text: string) {
  await app.page.waitForFunction(
    (text) => {
      const buttons = document.querySelectorAll<HTMLButtonElement>('button:not(:disabled)')
      const isMeant = ({ textContent, ariaLabel }: Element) =>
        textContent?.trim() === text || ariaLabel === text
      const button = [...buttons].findLast(isMeant)
      button?.click()
      return button !== undefined
    },
    {},
    text,
  )
}

const sees = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)

/** How long the clips in a folder are, by their names. */
async function clipsIn(folder: string) {
  const names = (await readdir(join(saved, folder))).sort()
  const tracks = await Promise.all(names.map((name) => readTracks(join(saved, folder, name))))
  return Object.fromEntries(names.map((name, index) => [name, tracks[index]?.pictureSecs]))
}

test('a video is cut where its picture changes, and its parts are saved beside another video', async () => {
  const list = await app.page.waitForSelector('.react-flow__node[data-id=videos] [role=group]')
  const { x = 0, y = 0 } = (await list?.boundingBox()) ?? {}
  await dropFiles(app.page, [source('Live.mp4'), source('Shop.mp4')], { x: x + 50, y: y + 50 })
  await press('Edit videos')
  await press('Auto split')
  await press('Part 2')
  await press('Remove part 2')
  await press('Close')
  await press('Export videos')
  await press('Save all 2 videos anyway')
  await sees('Saved 2 videos into 3 files')
  expect(await clipsIn('Live')).toEqual({ 'Live-scene-001.mp4': 2, 'Live-scene-002.mp4': 1.5 })
  expect(await clipsIn('Shop')).toEqual({ 'Shop-scene-001.mp4': 1 })
})
