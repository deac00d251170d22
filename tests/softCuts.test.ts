/*
 * Tests how soft changes, such as fades, add to the hard cuts that scene detection finds. The film
 * is made of plain colours, and a small model that answers by redness takes the place of the
 * published one, so the result can be worked out by hand. `start` places a model file in a fresh
 * host and lists its hash as published; the tests then compare detection with a working, an
 * unusable and no model.
 */
import { createHash } from 'node:crypto'
import { mkdir, mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import publishedFiles from '../resources/publishedFiles.json'
import { rootDir } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { startHostAlone } from './support/host'
import { removeFolder } from './support/removeFolder'

// Hands out a copy that `start` can change while the test runs. The host's code reads this same
// object, so it sees the changed entry.
vi.mock('../resources/publishedFiles.json', async (importOriginal) => {
  const { default: files } = await importOriginal<{ default: typeof publishedFiles }>()
  return { default: { ...files } }
})

/** Takes its pictures and answers as the published model does: for each picture, how red it is. */
const redPictures = join(rootDir, 'tests/support/redPictures.onnx')
/** Wants its pictures in another form. */
const otherModel = join(rootDir, 'resources/models/v1/autoshot.onnx')

let folder: string
let video: string
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-soft-'))
  video = join(folder, 'Fades.mp4')
  // Red are a fade, the last picture before a hard cut, and a fade at the end.
  const colours = { blue: 60, red: 15, lime: 75, '#ff0000': 1, '#0000ff': 59, '#fe0000': 10 }
  const shots = Object.entries(colours).flatMap(([colour, pictures]) => [
    ...['-f', 'lavfi', '-i', `color=${colour}:s=96x54:r=30,trim=end_frame=${pictures}`],
  ])
  await ffmpeg(...shots, '-filter_complex', 'concat=n=6', ...x264, video)
})
afterAll(() => removeFolder(folder))

/** Looks for soft changes where this is the model that the user has fetched. */
async function start(model: string | null) {
  const app = await startHostAlone()
  onTestFinished(app.stop)
  if (model) {
    const file = await readFile(model)
    const sha256 = createHash('sha256').update(file).digest('hex')
    const published = { sha256, bytes: file.length }
    // Listed before the first detection, so the file written below passes as the published one,
    // whatever model it is.
    Object.assign(publishedFiles, { '/models/soft-cuts/transnet-v2/transnetv2.onnx': published })
    const own = join(app.userData, 'assets/v1/soft-cuts/transnetv2.onnx')
    await mkdir(dirname(own), { recursive: true })
    await writeFile(own, file)
  }
  const detect = (input = {}) =>
    app.invoke('scene_detect', {
      taskId: 'task',
      input: { input_path: video, threshold: 0.5, soft_changes: true, ...input },
    })
  return { ...app, detect }
}

test('a film is cut behind its fades, and where the next picture is of a new shot', async () => {
  const { detect } = await start(redPictures)
  const { cuts, lacks_soft_changes } = await detect()
  // The fade ends before 75 and the single red picture is 150, so the cuts are at 75 and 151. The
  // red at the end has nothing behind it to cut.
  expect(cuts.map(({ frame }) => frame)).toEqual([75, 151])
  expect(lacks_soft_changes).toBeUndefined()

  // The part ends exactly where picture 151 would begin, so only the cut at 75 / 30 = 2.5 seconds
  // is left. The time is counted from the start of the film, not of the part.
  const part = await detect({ start_secs: 1, end_secs: 151 / 30 })
  expect(part.cuts.map(({ pts_time }) => pts_time)).toEqual([expect.closeTo(2.5, 3)])
})

test.each([
  ['missing', null],
  ['unusable', otherModel],
])('with a model that is %s, hard cuts are found, and it is told', async (status, model) => {
  const { detect, invoke } = await start(model)
  const { cuts, lacks_soft_changes } = await detect()
  expect(lacks_soft_changes).toBe(true)
  expect(cuts).toEqual((await detect({ soft_changes: false })).cuts)
  // Keeps the comparison above from passing with two empty lists.
  expect(cuts).not.toEqual([])
  expect(await invoke('models:state', { model: 'softCuts' })).toMatchObject({ status })
})
