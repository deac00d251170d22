import { Cause, Effect, Fiber, Queue, Semaphore } from 'effect'
import type { SceneCut, SceneDetectInput, SceneDetectResult } from '../../../common/scenes'
import { mainTracks, secsBeforeClock, tickBefore } from '../../lib/media/probeResult'
import { having, type Span, WHOLE } from '../../lib/media/readThrough'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { asTask } from '../../services/TaskState'
import { AutoShotSession, type CutFinder } from './AutoShotSession'
import { canJump } from './clipArgs'
import { changesIn, decodeArgs, frameBlocks, frameTimes } from './frames'

/** The model takes as long for several videos at once as for one after the other. */
const inTurn = Semaphore.makeUnsafe(1).withPermit

/** Finds the frames at which a new shot begins. */
export const detectScenes = (
  taskId: string,
  input: SceneDetectInput,
  onProgress: (percent: number) => void = () => {},
) => asTask(taskId, [], (task) => task.untilCancelled(inTurn(findCuts(input, onProgress))))

const findCuts = Effect.fnUntraced(function* (
  input: SceneDetectInput,
  onProgress: (percent: number) => void,
) {
  const { input_path, threshold, soft_changes, start_secs = 0, end_secs } = input
  const runner = yield* FfmpegRunner
  const probed = yield* runner.look(input_path).pipe(having('video'))
  const ahead = secsBeforeClock(probed.format)
  const { time_base } = mainTracks(probed).video ?? {}
  const start = start_secs > 0 && canJump(probed) ? tickBefore(start_secs + ahead, time_base) : 0
  const part = { start, end: end_secs === undefined ? WHOLE.end : end_secs + ahead }
  const secs = Math.min(part.end, Number(probed.format?.duration)) - start

  const session = yield* AutoShotSession
  const search = Effect.fnUntraced(function* (finder: CutFinder, windowsPerBlock: number) {
    const tell = (scored: number) => onProgress(Math.min(100, (scored / secs) * 100 || 0))
    const found = yield* scoreVideo(input_path, part, { finder, windowsPerBlock, onScored: tell })
    return { ...found, times: found.shown.map((time) => start + time - ahead) }
  })
  const findHardCuts = Effect.gen(function* () {
    const { scores, times, changes } = yield* search(session.hardCuts, HARD_WINDOWS_PER_BLOCK)
    const cuts = pickCuts(scores, times, threshold).map((cut) => {
      const frame = largestBeside(changes, cut.frame)
      return { ...cut, frame, pts_time: times[frame] ?? cut.pts_time }
    })
    return { cuts }
  })
  const findAllCuts = Effect.gen(function* () {
    const { scores, times } = yield* search(yield* session.findSoftCuts, SOFT_WINDOWS_PER_BLOCK)
    return { cuts: pickCutsBehind(scores, times, threshold) }
  }).pipe(
    Effect.catchTag('OnnxError', () =>
      Effect.map(findHardCuts, (found) => ({ ...found, lacks_soft_changes: true })),
    ),
  )

  const finding = yield* Effect.forkChild(soft_changes ? findAllCuts : findHardCuts)
  // Fails where the file breaks off, which FFmpeg takes for its end.
  yield* runner.inspect(input_path, start_secs > 0 || end_secs !== undefined ? part : undefined)
  const result: SceneDetectResult = { input_path, ...(yield* Fiber.join(finding)) }
  return result
})

/** Enough to be worth sending, and few enough not to hold up the host. */
const HARD_WINDOWS_PER_BLOCK = 5
/** Each may take seconds, and the user is to see that it goes on. */
const SOFT_WINDOWS_PER_BLOCK = 1

/** FFmpeg may be much faster than the model. */
const MOST_BLOCKS_AHEAD = 10

interface Scoring {
  finder: CutFinder
  windowsPerBlock: number
  /** Told how many seconds the model has seen. */
  onScored(secs: number): void
}

/** The model looks at the first frames while FFmpeg still decodes the others. */
const scoreVideo = Effect.fnUntraced(function* (
  path: string,
  part: Span,
  { finder, windowsPerBlock, onScored }: Scoring,
) {
  const runner = yield* FfmpegRunner
  const blocks = yield* Queue.bounded<Uint8Array, Cause.Done>(MOST_BLOCKS_AHEAD)
  const frames = frameBlocks(windowsPerBlock)
  const shown = frameTimes()
  const scores: number[] = []
  const changes: number[] = []

  const decode = runner
    .readOutput(decodeArgs(path, part), {
      onOutput: (bytes) => Effect.runPromise(Queue.offerAll(blocks, frames.feed(bytes))),
      onStderr: (text) => shown.feed(text),
    })
    .pipe(
      Effect.andThen(() => Queue.offer(blocks, frames.end())),
      Effect.andThen(Queue.end(blocks)),
    )
  const scoreNext = Effect.gen(function* () {
    const block = yield* Queue.take(blocks)
    scores.push(...(yield* finder.scoreFrames(block)))
    changes.push(...changesIn(block))
    onScored(shown.times[scores.length] ?? shown.times.at(-1) ?? 0)
  })
  const scoreAll = scoreNext.pipe(
    Effect.forever,
    Effect.catchIf(Cause.isDone, () => Effect.void),
  )
  const openModel = finder.scoreFrames(new Uint8Array())
  yield* Effect.all([decode, Effect.andThen(openModel, scoreAll)], { concurrency: 'unbounded' })
  return { shown: shown.times, scores, changes }
})

/** The model may find a cut one picture too early or too late. */
const largestBeside = (changes: number[], frame: number) =>
  [frame - 1, frame + 1].reduce(
    (best, other) => ((changes[other] ?? 0) > (changes[best] ?? 0) ? other : best),
    frame,
  )

interface Run {
  /** The frame behind it. */
  end: number
  /** The first of equals. */
  likeliest: SceneCut
}

/** The runs of frames above the threshold. */
function findRuns(scores: number[], times: number[], threshold: number) {
  const runs: Run[] = []
  let run: Run | undefined
  for (const [frame, pts_time] of times.entries()) {
    const score = scores[frame] ?? 0
    if (!(score > threshold)) {
      run = undefined
      continue
    }
    if (run === undefined) {
      run = { end: frame, likeliest: { frame, pts_time, score } }
      runs.push(run)
    }
    if (score > run.likeliest.score) run.likeliest = { frame, pts_time, score }
    run.end = frame + 1
  }
  return runs
}

/** One cut for each run: where a new shot most likely begins. */
export const pickCuts = (scores: number[], times: number[], threshold: number) =>
  findRuns(scores, times, threshold).map(({ likeliest }) => likeliest)

/**
 * One cut behind each run, for a model that marks the last frame of the old shot, or the frames of a fade. The
 * cut is not moved to a larger change beside it, for that would be in the fade. Behind one that lasts to the end
 * there is no shot.
 */
const pickCutsBehind = (scores: number[], times: number[], threshold: number) =>
  findRuns(scores, times, threshold).flatMap(({ end, likeliest: { score } }): SceneCut[] => {
    const pts_time = times[end]
    return pts_time === undefined ? [] : [{ frame: end, pts_time, score }]
  })
