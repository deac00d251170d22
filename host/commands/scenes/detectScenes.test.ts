/*
 * Checks the search for cuts against tiny clips that FFmpeg draws on the spot, with a formula for
 * the grey of a picture, so that the right cuts are known beforehand. A shared runtime with the
 * real model serves the plain searches. Tests that count searches or hold the model up start their
 * own and dispose of it. Searches given the same folder may answer from what an earlier one kept
 * there.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer, ManagedRuntime } from 'effect'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { SceneCut } from '../../../common/scenes'
import { ffmpeg, x264 } from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { TaskState } from '../../services/TaskState'
import { AutoShotSession, type CutFinder } from './AutoShotSession'
import { scoreFrames } from './autoshot'
import { detectScenes, pickCuts } from './detectScenes'

const modelPath = join(import.meta.dirname, '../../../resources/models/v1/autoshot.onnx')
/**
 * The search for soft cuts never ends here, so a test that asks for `soft_changes` would hang.
 */
const startWith = (hardCuts: CutFinder) =>
  ManagedRuntime.make(
    Layer.mergeAll(
      FfmpegRunner.layer,
      TaskState.layer,
      Layer.succeed(AutoShotSession, { hardCuts, findSoftCuts: Effect.never }),
    ).pipe(Layer.provide(installedFfmpeg)),
  )

const runtime = startWith({
  // Here the model runs beside the test, which then needs no build.
  scoreFrames: (frames) =>
    Effect.promise(() => scoreFrames({ model: 'hardCuts', modelPath, frames })),
})

let dir: string
/** Where what was found is kept. */
let kept: string
beforeAll(() => {
  dir = mkdtempSync(join(tmpdir(), 'detect-'))
  kept = join(dir, 'kept')
})
// The runtime goes first, so that nothing it still runs needs the folder while it is removed.
afterAll(async () => {
  await runtime.dispose()
  rmSync(dir, { recursive: true })
})

test.each([
  ['shots of all lengths', 520, [30, 250, 270, 499, 518]],
  ['a single picture', 1, []],
])('finds the first picture of %s', async (name, pictures, firstOfShots) => {
  const path = join(dir, `${name}.mp4`)
  // Counts the shots begun so far: picture 260 has passed 30 and 250, which makes 2. Without any
  // cut the sum would be empty, hence the 0.
  const shot = firstOfShots.map((frame) => `gte(N,${frame})`).join('+') || '0'
  // One picture is mostly of the new shot, the other belongs more to the old one.
  const blend = '0.3*eq(N,250)-0.7*eq(N,269)'
  // Both parts of the blend are taken off the shot's number. Picture 250 gets 2 - 0.3 = 1.7, a
  // grey of 169 between 120 and 190; picture 269 gets 1.3, a grey of 141 between 190 and the 50 of
  // the next shot.
  const grey = `geq=lum='50+70*mod(${shot}-${blend},3)':cb=128:cr=128`
  // A white bar that comes and goes within one shot must not count as a cut.
  const title = 'drawbox=h=3:c=white:t=fill:enable=between(n\\,100\\,150)'
  // So few pictures a second that the last is shown after an hour.
  const source = `color=s=16x16:r=0.13,${grey},${title},trim=end_frame=${pictures}`
  await ffmpeg('-f', 'lavfi', '-i', source, ...x264, path)

  const { cuts } = await runtime.runPromise(
    detectScenes('task', { input_path: path, threshold: 0.5 }, kept),
  )
  expect(cuts.map(({ frame }) => frame)).toEqual(firstOfShots)
  // Picture 518 comes at about 3984.615 seconds, where a time rounded to six digits would already
  // miss this tolerance.
  const times = firstOfShots.map((frame) => expect.closeTo(frame / 0.13, 3))
  expect(cuts.map(({ pts_time }) => pts_time)).toEqual(times)
})

test('looks at a part alone, and tells how far it is', async () => {
  const path = join(dir, 'part.mp4')
  const grey = "geq=lum='50+70*mod(floor(N/100),3)':cb=128:cr=128"
  await ffmpeg('-f', 'lavfi', '-i', `color=s=16x16:r=30:d=20,${grey}`, ...x264, path)
  // Of the cuts at every 100th picture, 200 and 300 lie in this part, at 6.67 and 10 seconds. The
  // times expected count from the start of the film, not of the part.
  const input = { input_path: path, threshold: 0.5, start_secs: 4.51, end_secs: 12 }
  const progress: number[] = []
  const search = detectScenes('task', input, kept, (percent) => progress.push(percent))
  const { cuts } = await runtime.runPromise(search)
  const times = [200, 300].map((frame) => expect.closeTo(frame / 30, 3))
  expect(cuts.map(({ pts_time }) => pts_time)).toEqual(times)
  // Measured against all 20 seconds of the film, the progress would stop far short of this.
  expect(progress.at(-1)).toBeGreaterThan(95)
})

test('more parts or fewer take no second search, until the film is another', async () => {
  const path = join(dir, 'Livestream.mp4')
  // From black to the grey of each shot: the darker, the less likely is a cut.
  const film = (shots: number[]) => {
    // One term at a time is not zero: pictures 0 to 39 take the first grey, 40 to 79 the second.
    const grey = `geq=lum='${shots.map((lum, shot) => `${lum}*eq(floor(N/40),${shot})`).join('+')}'`
    const source = `color=s=16x16:r=30,${grey}:cb=128:cr=128,trim=end_frame=${40 * shots.length}`
    // The film is made twice at the same path, so FFmpeg has to overwrite it.
    return ffmpeg('-y', '-f', 'lavfi', '-i', source, ...x264, path)
  }
  await film([20, 120, 140, 20, 120])
  let searches = 0
  const search = startWith({
    scoreFrames: (frames) => {
      // A search opens the model with an empty block once, before any pictures, so these calls
      // count the searches.
      if (frames.length === 0) searches++
      return Effect.promise(() => scoreFrames({ model: 'hardCuts', modelPath, frames }))
    },
  })
  onTestFinished(() => search.dispose())
  const cutsOf = async (input: object, folder = kept) => {
    const all = { input_path: path, threshold: 0.5, ...input }
    return (await search.runPromise(detectScenes('task', all, folder))).cuts
  }
  const choices = [
    { threshold: 0.5 },
    { threshold: 0.995 },
    { threshold: 0.2 },
    { start_secs: 2, end_secs: 5 },
  ]
  const found = []
  // One after the other, for the first has to keep its frames before the next looks for them. It
  // covers the whole film and keeps scores down to 0.2, which is enough for the other choices.
  for (const choice of choices) found.push(await cutsOf(choice))
  expect(searches).toBe(1)
  const anew = []
  for (const [place, choice] of choices.entries()) {
    anew.push(await cutsOf(choice, join(dir, `anew ${place}`)))
  }
  // Four empty folders add four searches to the first one.
  expect(searches).toBe(5)
  const times = (all: SceneCut[][]) => all.map((cuts) => cuts.map(({ pts_time }) => pts_time))
  expect(times(found)).toEqual(times(anew))
  // If all choices gave equally many cuts, the comparison above could pass even with the choices
  // ignored.
  expect(new Set(found.map(({ length }) => length)).size).toBeGreaterThan(1)

  // The name stays but the content changes, so the kept frames must not be used again.
  await film([20, 120])
  expect(await cutsOf({})).toHaveLength(1)
  expect(searches).toBe(6)
})

test('the search ends when the page cancels it', async () => {
  const path = join(dir, 'cancelled.mp4')
  await ffmpeg('-f', 'lavfi', '-i', 'testsrc=d=1', ...x264, path)
  let begin = () => {}
  // The promise runs its function at once, so `begin` is already the real one when the finder
  // below gets it.
  const begun = new Promise<void>((resolve) => {
    begin = resolve
  })
  const endless = startWith({ scoreFrames: () => Effect.andThen(Effect.sync(begin), Effect.never) })
  const search = endless.runPromise(
    detectScenes('task', { input_path: path, threshold: 0.5 }, kept),
  )
  // Awaited later but attached now, so that the rejection finds a handler as soon as it comes.
  const cancelled = expect(search).rejects.toMatchObject({ _tag: 'CancelledError' })
  // The model has been called by then, so the task is surely running when it is cancelled.
  await begun
  await endless.runPromise(TaskState.useSync((tasks) => tasks.cancelTask('task')))
  await cancelled
  await endless.dispose()
})

test('a run of likely pictures is one cut, at the first of the likeliest', () => {
  // The 0.5 is not above the threshold and ends the first run. Of the two 0.8 the first stays,
  // since only a higher score replaces it. With no change anywhere, no cut moves to a neighbour.
  const scores = [0.9, 0.5, 0.6, 0.8, 0.8, 0.2, 0.7]
  const frames = scores.map((score, frame) => ({ frame, pts_time: frame, score, change: 0 }))
  expect(pickCuts(frames, 0.5)).toEqual([
    { frame: 0, pts_time: 0, score: 0.9 },
    { frame: 3, pts_time: 3, score: 0.8 },
    { frame: 6, pts_time: 6, score: 0.7 },
  ])
})
