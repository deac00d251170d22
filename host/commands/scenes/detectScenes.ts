import { Cause, Effect, Fiber, Queue } from 'effect'
import type { SceneCut, SceneDetectInput, SceneDetectResult } from '../../../common/scenes'
import { secsBeforeClock } from '../../lib/media/probeResult'
import { having } from '../../lib/media/readThrough'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { asTask } from '../../services/TaskState'
import { AutoShotSession } from './AutoShotSession'
import { changesIn, decodeArgs, frameBlocks, frameTimes } from './frames'

/** Finds the frames at which a new shot begins. */
export const detectScenes = (taskId: string, input: SceneDetectInput) =>
  asTask(taskId, [], (task) => task.untilCancelled(findCuts(input)))

const findCuts = Effect.fnUntraced(function* ({ input_path, threshold }: SceneDetectInput) {
  const scoring = yield* Effect.forkChild(scoreVideo(input_path))
  const { format } = yield* FfmpegRunner.use((runner) => runner.inspect(input_path)).pipe(
    having('video'),
  )
  const { shown, scores, changes } = yield* Fiber.join(scoring)
  const times = shown.map((time) => time - secsBeforeClock(format))
  const cuts = pickCuts(scores, times, threshold).map((cut) => {
    const frame = largestBeside(changes, cut.frame)
    return { ...cut, frame, pts_time: times[frame] ?? cut.pts_time }
  })
  const result: SceneDetectResult = { input_path, cuts }
  return result
})

/** FFmpeg may be much faster than the model. */
const MOST_BLOCKS_AHEAD = 10

/** The model looks at the first frames while FFmpeg still decodes the others. */
const scoreVideo = Effect.fnUntraced(function* (path: string) {
  const runner = yield* FfmpegRunner
  const session = yield* AutoShotSession
  const blocks = yield* Queue.bounded<Uint8Array, Cause.Done>(MOST_BLOCKS_AHEAD)
  const frames = frameBlocks()
  const shown = frameTimes()
  const scores: number[] = []
  const changes: number[] = []

  const decode = runner
    .readOutput(decodeArgs(path), {
      onOutput: (bytes) => Effect.runPromise(Queue.offerAll(blocks, frames.feed(bytes))),
      onStderr: (text) => shown.feed(text),
    })
    .pipe(
      Effect.andThen(() => Queue.offer(blocks, frames.end())),
      Effect.andThen(Queue.end(blocks)),
    )
  const scoreNext = Effect.gen(function* () {
    const block = yield* Queue.take(blocks)
    scores.push(...(yield* session.scoreFrames(block)))
    changes.push(...changesIn(block))
  })
  const scoreAll = scoreNext.pipe(
    Effect.forever,
    Effect.catchIf(Cause.isDone, () => Effect.void),
  )
  const openModel = session.scoreFrames(new Uint8Array())
  yield* Effect.all([decode, Effect.andThen(openModel, scoreAll)], { concurrency: 'unbounded' })
  return { shown: shown.times, scores, changes }
})

/** The model may find a cut one picture too early or too late. */
const largestBeside = (changes: number[], frame: number) =>
  [frame - 1, frame + 1].reduce(
    (best, other) => ((changes[other] ?? 0) > (changes[best] ?? 0) ? other : best),
    frame,
  )

/** One cut for each run of frames above the threshold: the likeliest, or the first of equals. */
export function pickCuts(scores: number[], times: number[], threshold: number) {
  const cuts: SceneCut[] = []
  let best: SceneCut | undefined
  for (const [frame, pts_time] of times.entries()) {
    const score = scores[frame] ?? 0
    if (!(score > threshold)) {
      best = undefined
    } else if (best === undefined) {
      best = { frame, pts_time, score }
      cuts.push(best)
    } else if (score > best.score) {
      Object.assign(best, { frame, pts_time, score })
    }
  }
  return cuts
}
