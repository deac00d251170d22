/*
 * Cuts a video into clips, either by copying its streams or by encoding them again with the edits
 * of each part. `splitScenes` runs it as a task that can be cancelled; `writeClips` inspects the
 * source once, plans the parts and writes up to four side by side. Whichever way a clip is made,
 * it goes through `makeChecked`, which runs FFmpeg and then compares the tracks with the plan. A
 * failed clip becomes an entry in the result, while a source that can't be read fails the whole
 * split.
 */
import { join } from 'node:path'
import { Effect } from 'effect'
import { outputStem } from '../../../common/fileNames'
import type { FfmpegProgress } from '../../../common/media'
import type {
  SceneClip,
  SceneSplitInput,
  SceneSplitResult,
  SplitEdits,
} from '../../../common/scenes'
import { FfmpegError, InvalidInputError, problemOf } from '../../lib/errors'
import { removeQuietly } from '../../lib/files'
import { log } from '../../lib/log'
import { mainTracks, needsFirstPicture } from '../../lib/media/probeResult'
import { having, type Span } from '../../lib/media/readThrough'
import { AAC } from '../../lib/media/sound'
import { keepSources, writeWhole } from '../../lib/media/wholeFile'
import { readyFolder } from '../../lib/whileAnswering'
import { canToneMap, FfmpegRunner } from '../../services/FfmpegRunner'
import { finishedTracks } from '../../services/finishedTracks'
import { asTask } from '../../services/TaskState'
import {
  alongPictures,
  buildCopyArgs,
  buildLoopArgs,
  buildReencodeArgs,
  describeSource,
  playedSecs,
  type Source,
} from './clipArgs'
import { buildSplitSegments, isCopySafe, resolveExt, segmentEdits, UNCHANGED } from './segments'
import { removeStaleSceneClips } from './staleClips'

/** Encodes take turns besides. */
const CLIPS_AT_ONCE = 4

/**
 * Writes the parts of a video as clips of their own; one that fails doesn't stop the others. Only when
 * there are all of them, those that are left of an earlier split go to the trash.
 */
export const splitScenes = (
  taskId: string,
  input: SceneSplitInput,
  trash: (path: string) => Promise<void>,
  onProgress: (progress: FfmpegProgress) => void = () => {},
) =>
  asTask(taskId, [input.output_dir], (task) =>
    writeClips(input, (progress) => onProgress({ ...progress, task_id: taskId })).pipe(
      Effect.tap(({ clips }) => {
        // `every` is true for an empty list, so the length is asked too: a split without parts
        // must not clear away earlier clips.
        const areAllThere = clips.length > 0 && clips.every(({ success }) => success)
        return areAllThere ? removeStaleSceneClips(input, clips, trash) : Effect.void
      }),
      task.untilCancelled,
    ),
  )

/**
 * Gives one entry for each part, in the order of the parts, whether its clip was made or not.
 */
const writeClips = Effect.fnUntraced(function* (
  input: SceneSplitInput,
  onProgress: (progress: FfmpegProgress) => void,
) {
  const { input_path, output_dir, cuts, edits = UNCHANGED } = input
  const runner = yield* FfmpegRunner
  const inspection = yield* runner.inspect(input_path).pipe(having('video'))
  // A missing or zero length of the pictures falls back to that of the container. If that is
  // missing as well, `Number` gives NaN, which the next check also catches.
  const secs = inspection.read.pictureSecs || Number(inspection.format?.duration)
  if (!secs) {
    return yield* new FfmpegError({ message: `Failed to parse duration for ${input_path}` })
  }
  yield* readyFolder(output_dir)

  const { video } = mainTracks(inspection)
  // Copying is a wish: edits that change the picture or sound, or a video that needs its first
  // picture, lead to encoding.
  const copies = input.mode === 'copy' && isCopySafe(edits) && !needsFirstPicture(video)
  const described = describeSource(input_path, inspection, secs)
  // FFmpeg is only asked about tone mapping when an HDR source is to be encoded.
  const isHdr = !copies && described.isHdr && (yield* canToneMap(['-i', described.path]))
  const source = { ...described, isHdr }
  const segments = buildSplitSegments(source.secs, cuts, edits)
  // At least three digits, and more from 1000 parts on, so that the names sort in the order of the
  // parts.
  const digits = Math.max(3, String(segments.length).length)
  const extension = resolveExt(input_path, copies, input.format)
  const stem = outputStem(input_path, output_dir)

  /** How much of each part is written, in seconds of the source. */
  const written = segments.map(() => 0)
  const allSecs = sum(segments.map(({ start, end }) => end - start))
  let files_done = 0

  const writePart = Effect.fnUntraced(function* (segment: Span, index: number) {
    const number = String(index + 1).padStart(digits, '0')
    const path = join(output_dir, `${stem}-scene-${number}${extension}`)
    const clip = { start_secs: segment.start, end_secs: segment.end }
    let latest: FfmpegProgress | undefined
    // Parts run side by side, so each keeps its own share in `written`. With half of a 4 s part
    // done and 10 s in all, that part adds 20 percent.
    const report = (progress: FfmpegProgress) => {
      latest = progress
      written[index] = ((segment.end - segment.start) * progress.percent) / 100
      onProgress({ ...progress, percent: (sum(written) / allSecs) * 100, files_done })
    }
    // Tells the last progress again with the new count. Copies get no `report`, so for them only
    // the count rises.
    const count = () => {
      files_done++
      if (latest) report({ ...latest, file_path: path })
    }
    const write = (partial: string) =>
      copies
        ? makeChecked(source, null, buildCopyArgs(source, segment), partial)
        : encodePart(source, segment, segmentEdits(edits, segment), partial, report)
    // Failures are turned into a result here, so `forEach` goes on with the other parts. A cancel
    // is no such failure and still stops them.
    return yield* keepSources(path, [input_path]).pipe(
      Effect.andThen(writeWhole(path, write, undefined, count)),
      Effect.map((): SceneClip => ({ ...clip, path, success: true, error: null })),
      Effect.catch((error) => {
        log.warn('[scene_split] clip failed', path, error)
        const { message } = error
        const why = { error: message, problem: problemOf(error) }
        return Effect.succeed<SceneClip>({ ...clip, path: '', success: false, ...why })
      }),
    )
  })
  const clips = yield* Effect.forEach(segments, writePart, { concurrency: CLIPS_AT_ONCE })
  const result: SceneSplitResult = { clips }
  return result
})

/**
 * Encodes one part; with several plays it first makes a single one, which is then repeated.
 */
const encodePart = Effect.fnUntraced(function* (
  source: Source,
  segment: Span,
  edits: SplitEdits,
  output: string,
  onProgress: (progress: FfmpegProgress) => void,
) {
  const { speed, loop } = edits
  // Written this way round so that NaN is refused too, not only zero and less.
  if (!(speed > 0)) {
    return yield* new InvalidInputError({ message: `A clip can't play ${speed} times as fast.` })
  }
  const runner = yield* FfmpegRunner
  // The planned length is taken from the part as fitted to the pictures, since the finished clip
  // is measured against it.
  const part = alongPictures(source, segment)
  const args = buildReencodeArgs(source, part, edits)
  const secs = playedSecs(source, part, speed)
  const encode = (sound: string[], file: string) =>
    runner.inTurn(makeChecked(source, secs, [...args, ...sound], file, onProgress))
  // Rounded and at least 1: 2.4 gives 2 plays, and 0 or -1 gives one.
  const plays = Math.max(1, Math.round(loop))
  if (plays === 1) return yield* encode(AAC, output)

  // An encoded sound is always a little too long, so that each play would begin later.
  const once = `${output}.mov`
  // The single play is removed after success, failure and cancel alike. Only the encoding waits
  // for its turn; the repeating doesn't.
  yield* encode(['-c:a', 'pcm_s16le'], once).pipe(
    Effect.andThen(makeChecked(source, plays * secs, buildLoopArgs(once, plays), output)),
    Effect.ensuring(removeQuietly(once)),
  )
})

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

/** Seconds by which a clip may differ from its part. */
const TOLERANCE_SECS = 0.1

/** Without `secs` for a copied part: its length isn't known before, nor whether it has any sound. */
const makeChecked = Effect.fnUntraced(function* (
  { soundIndex }: Source,
  secs: number | null,
  args: string[],
  file: string,
  onProgress: (progress: FfmpegProgress) => void = () => {},
) {
  const runner = yield* FfmpegRunner
  // FFmpeg's progress counts in microseconds. Null stays null, for a length that isn't known.
  yield* runner.run(file, [...args, file], secs && secs * 1e6, onProgress)
  // Sound is only expected where the length is known and the source has a track for it.
  const hasSound = secs !== null && soundIndex !== null
  const planned = { pictureSecs: secs, soundSecs: hasSound ? secs : undefined }
  yield* finishedTracks(file, planned, TOLERANCE_SECS)
})
