/*
 * Drives the scene workflow in the page, from dropped videos to saved clips, and checks where the
 * cuts fall. One test lets the app find the cuts and removes a part; the other cuts by hand in
 * films with unusual timing. Those films carry a number in each picture, so the clips can be read
 * back and compared with what the stage showed at the moment of the cut.
 */
import { readdir } from 'node:fs/promises'
import { join, parse } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readTracks } from '../host/lib/media/tracks'
import { startApplication } from './support/application'
import { click, ffmpeg, numberedPictures, pictureNumbers, x264 } from './support/clips'
import { openExportWorkflow } from './support/exportWorkflow'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await makeVideos()
})
afterAll(() => app.stop())

const source = (name: string) => join(app.folder, name)

/** One with three shots, and one with a single one. */
async function makeVideos() {
  const shots = ['testsrc=d=2:', 'mandelbrot=', 'smptebars=d=1.5:']
  const sources = shots.flatMap((shot) => ['-f', 'lavfi', '-i', `${shot}s=160x90:r=30`])
  // The mandelbrot source never ends by itself, so it is trimmed to 3 seconds. Joined, the shots
  // last 2 + 3 + 1.5 seconds, and the picture changes at 2 and 5.
  const oneAfterAnother = '[1]trim=duration=3[middle];[0][middle][2]concat=n=3'
  await ffmpeg(...sources, '-filter_complex', oneAfterAnother, ...x264, source('Live.mp4'))
  await ffmpeg('-f', 'lavfi', '-i', 'testsrc=d=1:s=160x90:r=30', ...x264, source('Shop.mp4'))
}

/** How long the clips in a folder are, by their names. */
async function clipsIn(folder: string) {
  const names = (await readdir(folder)).sort()
  const tracks = await Promise.all(names.map((name) => readTracks(join(folder, name))))
  return Object.fromEntries(names.map((name, index) => [name, tracks[index]?.pictureSecs]))
}

test('a video is cut where its picture changes, and its parts are saved beside another video', async () => {
  const { projectDir, drop, press, sees } = await openExportWorkflow(app, 'scene-workflow')
  await drop([source('Live.mp4'), source('Shop.mp4')])
  await press('Edit videos')
  await press('Auto split')
  await press('Part 2')
  await press('Remove part 2')
  await press('Close')
  await press('Export videos')
  await press('Save all 2 videos anyway')
  await sees('Saved 2 videos into 3 files')
  const saved = (name: string) => clipsIn(join(projectDir, 'edited-videos', name))
  // The 3 seconds in the middle are gone, and the clips are numbered without a gap. The other
  // video was not cut and is saved as one clip.
  expect(await saved('Live')).toEqual({ 'Live-scene-001.mp4': 2, 'Live-scene-002.mp4': 1.5 })
  expect(await saved('Shop')).toEqual({ 'Shop-scene-001.mp4': 1 })
})

const numbered = [...numberedPictures(0, { pictures: 45 }), ...click(1.5), ...x264]

// These options follow the common ones, so they win where both set the same thing, such as the
// codecs. The timestamps start at 5 seconds, are counted in steps of 1/30 second, or come in a
// file written as a live stream.
test.each([
  ['late clock.mkv', [...numbered, '-output_ts_offset', '5']],
  ['coarse clock.mp4', [...numbered, '-video_track_timescale', '30']],
  ['no length.webm', [...numbered, '-c:v', 'libvpx', '-c:a', 'libopus', '-live', '1']],
])('the picture that is seen where the user cuts begins the next clip: %s', async (name, film) => {
  const { page } = app
  const path = source(name)
  await ffmpeg(...film, path)
  const { projectDir, drop, press, sees } = await openExportWorkflow(
    app,
    'scene-workflow',
    `Cut ${name}`,
  )
  await drop([path])
  await press('Edit videos')
  const stage = await page.waitForSelector('[data-slot=stage]')
  const seen = async () => {
    await stage?.screenshot({ path: source('stage.png') as `${string}.png` })
    const [number] = await pictureNumbers(source('stage.png'))
    return number
  }
  await expect.poll(seen).toBe(0) // until then, the track doesn't know how long the video is
  const track = await page.waitForSelector('[data-slot=scene-track]')
  const { x = 0, y = 0, width = 0, height = 0 } = (await track?.boundingBox()) ?? {}
  for (const picture of [15, 33]) {
    // Clicks at four fifths of the picture's stretch on the track: for picture 15 that is 15.8 /
    // 45 of the width. Rounding to the nearest picture would give 16, so this also tells rounding
    // from cutting off.
    await page.mouse.click(x + ((picture + 0.8) / 45) * width, y + height / 2)
    // The cut is made only when the stage shows the picture, as that is the one that has to begin
    // the next clip.
    await expect.poll(seen).toBe(picture)
    await press('Cut here')
  }
  await press('Close')
  await press('Export videos')
  await sees('Saved 1 video into 3 files')
  const folder = join(projectDir, 'edited-videos', parse(name).name)
  const clips = (await readdir(folder)).sort()
  const numbers = await Promise.all(clips.map((clip) => pictureNumbers(join(folder, clip))))
  // First number and count of each clip: cuts at 15 and 33 give 15, 33 - 15 = 18 and 45 - 33 = 12
  // pictures, so none is lost or doubled.
  expect(numbers.map((shown) => [shown[0], shown.length])).toEqual([
    [0, 15],
    [15, 18],
    [33, 12],
  ])
})
