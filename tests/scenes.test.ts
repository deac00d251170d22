/*
 * Tests finding and splitting scenes through the host's commands alone, without a page. All tests
 * share one video of three shots, with accents and a space in its name. The cuts that detection
 * returns are passed on to the split, so the second test covers both.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { UNCHANGED } from '../host/commands/scenes/segments'
import { setReleaseHost } from '../host/lib/assets/assetManifest'
import { readTracks } from '../host/lib/media/tracks'
import { ffmpeg, x264 } from './support/clips'
import { startHostAlone } from './support/host'

let app: Awaited<ReturnType<typeof startHostAlone>>
let video: string
beforeAll(async () => {
  app = await startHostAlone()
  video = join(app.folder, 'Áo dài.mp4')
  const shots = ['testsrc=d=2:', 'mandelbrot=', 'smptebars=d=1.5:']
  const sources = shots.flatMap((shot) => ['-f', 'lavfi', '-i', `${shot}s=90x160:r=30`])
  const oneAfterAnother = '[1]trim=duration=3[middle];[0][middle][2]concat=n=3'
  await ffmpeg(...sources, '-filter_complex', oneAfterAnother, ...x264, video)
})
afterAll(() => app.stop())

const taskId = 'task'
const detect = () =>
  app.invoke('scene_detect', { taskId, input: { input_path: video, threshold: 0.5 } })

test('the model that ships takes the place of a damaged download', async () => {
  // Puts a file that is no model where the host keeps its downloaded one.
  const model = join(app.userData, 'assets/v1/models/autoshot.onnx')
  await mkdir(dirname(model), { recursive: true })
  await writeFile(model, 'damaged')
  setReleaseHost('')
  // Three shots have two changes between them, so finding both shows that a working model was
  // used.
  expect((await detect()).cuts).toHaveLength(2)
})

test('a video is split where its cuts are, without the part that was dropped', async () => {
  const { cuts } = await detect()
  // At 30 pictures a second the first shot ends after 60 pictures, and the second, 3 seconds long,
  // after 150.
  expect(cuts).toMatchObject([
    { frame: 60, pts_time: 2 },
    { frame: 150, pts_time: 5 },
  ])
  const output_dir = join(app.folder, 'edited-videos', 'Áo dài')
  // A part is named by a moment within it: 3.5 lies between the cuts at 2 and 5, so the middle
  // part is left out and 2 and 1.5 seconds remain.
  const edits = { ...UNCHANGED, dropped: [3.5] }
  const { clips } = await app.invoke('scene_split', {
    taskId,
    input: { input_path: video, output_dir, cuts, mode: 'reencode', format: 'mp4', edits },
  })
  expect(clips.map(({ path }) => path)).toEqual([
    join(output_dir, 'Áo dài-scene-001.mp4'),
    join(output_dir, 'Áo dài-scene-002.mp4'),
  ])
  const lengths = await Promise.all(clips.map(({ path }) => readTracks(path)))
  expect(lengths.map(({ pictureSecs }) => pictureSecs)).toEqual([2, 1.5])
})
