/*
 * Works the title card workflow through the application's window, from dropped videos to exported
 * files, and then measures the files. The videos are black, so white pixels in an export come from
 * its title or subtitle. Both tests share one application, and each opens a workflow of its own.
 * The steps wait for what the window shows before they go on, as the next press depends on it.
 */
import { mkdir, readdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readTracks } from '../host/lib/media/tracks'
import { startApplication } from './support/application'
import { ffmpeg, whitePixels, x264 } from './support/clips'
import { openExportWorkflow } from './support/exportWorkflow'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
})
afterAll(() => app.stop())

/** A black video with sound. */
async function makeVideo(name: string, secs: number) {
  // The name may contain a folder, as in June/clip.mp4, which has to exist before ffmpeg writes
  // into it.
  const path = join(app.folder, name)
  await mkdir(dirname(path), { recursive: true })
  const sources = [`color=black:s=320x180:r=30:d=${secs}`, `sine=d=${secs}`]
  const inputs = sources.flatMap((source) => ['-f', 'lavfi', '-i', source])
  await ffmpeg(...inputs, ...x264, path)
  return path
}

test('videos of one name each get their own title, and stay as long as they were', async () => {
  const workflow = await openExportWorkflow(app, 'title-workflow')
  const { projectDir, drop, press, sees } = workflow
  await drop([await makeVideo('June/clip.mp4', 1.5)])
  await sees('Videos (1)')
  // Dropped only after the first video is listed, so that June is surely the first and July the
  // second.
  await drop([await makeVideo('July/clip.mp4', 2)])
  await sees('Videos (2)')
  const write = (text: string) => app.page.locator('[role=dialog] textarea').fill(text)
  await press('Design title')
  await write('I')
  // Both videos have this name. The export shows that the next text went to the second one.
  await press('clip.mp4')
  await write('WWWW')
  await press('Close')
  await press('Export videos')
  await sees('Created 2/2 videos')

  const folder = join(projectDir, 'title-card')
  const names = ['clip-title-card.mp4', 'clip-title-card (2).mp4']
  // readdir promises no order, so both sides are sorted. names itself keeps the order of the
  // videos, which the lengths below rely on.
  expect((await readdir(folder)).sort()).toEqual(names.toSorted())
  const paths = names.map((name) => join(folder, name))
  expect(await Promise.all(paths.map(readTracks))).toEqual([
    { pictureSecs: 1.5, soundSecs: expect.closeTo(1.5, 1) },
    { pictureSecs: 2, soundSecs: expect.closeTo(2, 1) },
  ])
  const [one, four] = await Promise.all(paths.map((path) => whitePixels(path)))
  // The first title must be there at all, and the second must have more than four times its white.
  // Swapped or equal titles fail.
  expect(one?.length).toBeGreaterThan(100)
  expect(four?.length).toBeGreaterThan(4 * (one?.length ?? 0))
})

test('a subtitle is typed where the video stands, and seen there with all of its accents', async () => {
  const workflow = await openExportWorkflow(app, 'title-workflow', 'Subtitles')
  const { projectDir, drop, press, sees } = workflow
  await drop([await makeVideo('spoken.mp4', 3)])
  await sees('Videos (1)')
  await press('Design title')
  await press('Text & subtitles')
  await sees('Understands Vietnamese only')
  await press('Add subtitle')
  await app.page.locator('[role=tabpanel] textarea').fill('ẪỘ')
  await sees('00:01.0 - 00:03.0')
  await press('Close')
  await press('Export videos')
  await sees('Created 1/1 video')

  const path = join(projectDir, 'title-card', 'spoken-title-card.mp4')
  // The subtitle starts at 1 second, so nothing is white at 0.8 and something is at 2.
  expect(await whitePixels(path, 0.8)).toEqual([])
  const seen = await whitePixels(path, 2)
  const [columns, rows] = [seen.map(({ x }) => x), seen.map(({ y }) => y)]
  // A precision of -1 allows less than 5 pixels either way, here around 540, the middle of a
  // picture 1080 wide.
  expect((Math.min(...columns) + Math.max(...columns)) / 2).toBeCloseTo(540, -1)
  expect(Math.min(...rows)).toBeLessThan(1160) // the accents rise above their line
  // The dot under Ộ reaches below the line, and would be missing if the text were cut off there.
  expect(Math.max(...rows)).toBeGreaterThan(1210)
})
