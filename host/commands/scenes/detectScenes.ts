import { Cause, Effect, Fiber, Queue, Semaphore } from 'effect'
import type { SceneCut, SceneDetectInput, SceneDetectResult } from '../../../common/scenes'
import { SHORTEST_PART } from '../../../common/scenes/edits'
import { mainTracks, secsBeforeClock, tickBefore } from '../../lib/media/probeResult'
import { having, type Span, WHOLE } from '../../lib/media/readThrough'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { asTask } from '../../services/TaskState'
import { AutoShotSession, type CutFinder } from './AutoShotSession'
import { canJump } from './clipArgs'
import { changesIn, decodeArgs, frameBlocks, frameTimes } from './frames'
import { type ScoredFrame, withKeptFrames } from './keptFrames'

/** The model takes as long for several videos at once as for one after the other. */
const inTurn = Semaphore.makeUnsafe(1).withPermit

/** Finds the frames at which a new shot begins. What is found out about a film is kept in `folder`. */
export const detectScenes = (
  taskId: string,
  input: SceneDetectInput,
  folder: string,
  onProgress: (percent: number) => void = () => {},
) => asTask(taskId, [], (task) => task.untilCancelled(findCuts(input, folder, onProgress)))

const findCuts = Effect.fnUntraced(function* (
  input: SceneDetectInput,
  folder: string,
  onProgress: (percent: number) => void,
) {
  const { input_path, threshold, soft_changes, start_secs = 0, end_secs = WHOLE.end } = input
  const session = yield* AutoShotSession
  const findHardCuts = Effect.gen(function* () {
    const search = searchFilm(input, onProgress, session.hardCuts, HARD_WINDOWS_PER_BLOCK)
    const frames = yield* withKeptFrames(folder, 'hardCuts', input, inTurn(search))
    return { cuts: pickCuts(frames, threshold) }
  })
  const findAllCuts = Effect.gen(function* () {
    const search = Effect.flatMap(session.findSoftCuts, (softCuts) =>
      searchFilm(input, onProgress, softCuts, SOFT_WINDOWS_PER_BLOCK),
    )
    const frames = yield* withKeptFrames(folder, 'softCuts', input, inTurn(search))
    return { cuts: pickCutsBehind(frames, threshold) }
  }).pipe(
    Effect.catchTag('OnnxError', () =>
      Effect.map(findHardCuts, (found) => ({ ...found, lacks_soft_changes: true })),
    ),
  )
  const found = yield* soft_changes ? findAllCuts : findHardCuts
  const cuts = found.cuts.filter(
    ({ pts_time }) =>
      pts_time - start_secs >= SHORTEST_PART && end_secs - pts_time >= SHORTEST_PART,
  )
  const result: SceneDetectResult = { input_path, ...found, cuts }
  return result
})

/** Has a model look at what is wanted of a film. */
const searchFilm = Effect.fnUntraced(function* (
  { input_path, start_secs = 0, end_secs }: SceneDetectInput,
  onProgress: (percent: number) => void,
  finder: CutFinder,
  windowsPerBlock: number,
) {
  const runner = yield* FfmpegRunner
  const probed = yield* runner.look(input_path).pipe(having('video'))
  const ahead = secsBeforeClock(probed.format)
  const { time_base } = mainTracks(probed).video ?? {}
  const start = start_secs > 0 && canJump(probed) ? tickBefore(start_secs + ahead, time_base) : 0
  const part = { start, end: end_secs === undefined ? WHOLE.end : end_secs + ahead }
  const secs = Math.min(part.end, Number(probed.format?.duration)) - start

  const onScored = (scored: number) => onProgress(Math.min(100, (scored / secs) * 100 || 0))
  const scoring = yield* Effect.forkChild(
    scoreVideo(input_path, part, { finder, windowsPerBlock, onScored }),
  )
  // Fails where the file breaks off, which FFmpeg takes for its end.
  yield* runner.inspect(input_path, start_secs > 0 || end_secs !== undefined ? part : undefined)
  const { shown, scores, changes } = yield* Fiber.join(scoring)
  return shown.map(
    (time, frame): ScoredFrame => ({
      frame,
      pts_time: start + time - ahead,
      score: scores[frame] ?? 0,
      change: changes[frame] ?? 0,
    }),
  )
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

interface Run {
  /** The place of the frame behind it, as of all frames here in the list. */
  end: number
  /** The first of equals. */
  likeliest: number
}

/** The runs of frames above the threshold. Those that are left out are below it. */
function findRuns(frames: ScoredFrame[], threshold: number) {
  const runs: Run[] = []
  let run: Run | undefined
  for (const [place, { score }] of frames.entries()) {
    if (!(score > threshold)) {
      run = undefined
      continue
    }
    if (run === undefined) {
      run = { end: place, likeliest: place }
      runs.push(run)
    }
    if (score > (frames[run.likeliest]?.score ?? 0)) run.likeliest = place
    run.end = place + 1
  }
  return runs
}

/** One cut for each run: where a new shot most likely begins. */
export const pickCuts = (frames: ScoredFrame[], threshold: number) =>
  findRuns(frames, threshold).flatMap(({ likeliest }) =>
    cutAt(largestBeside(frames, likeliest), frames[likeliest]),
  )

/** The model may find a cut one picture too early or too late. */
const largestBeside = (frames: ScoredFrame[], place: number) =>
  [frames[place - 1], frames[place + 1]].reduce(
    (best, other) => ((other?.change ?? 0) > (best?.change ?? 0) ? other : best),
    frames[place],
  )

/**
 * One cut behind each run, for a model that marks the last frame of the old shot, or the frames of a fade. The
 * cut is not moved to a larger change beside it, for that would be in the fade. Behind one that lasts to the end
 * there is no shot.
 */
const pickCutsBehind = (frames: ScoredFrame[], threshold: number) =>
  findRuns(frames, threshold).flatMap(({ end, likeliest }) => cutAt(frames[end], frames[likeliest]))

const cutAt = (at: ScoredFrame | undefined, likeliest: ScoredFrame | undefined): SceneCut[] =>
  at && likeliest ? [{ frame: at.frame, pts_time: at.pts_time, score: likeliest.score }] : []
