/*
 * Renders the videos of a plan with ffmpeg and turns every outcome, good or bad, into a result for
 * its spec. The batch runs as one task, and each spec as a task inside it that ends when either of
 * the two is cancelled. The renders share two caches, for track lengths and for encoded
 * voice-overs, and one record of made videos that is saved after each success. A video is first
 * written to a partial file, by `joinAsTheyAre` where that works and by `joinClips` otherwise, and
 * its length is checked before it gets its name.
 */
import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { Cache, Effect, Exit } from 'effect'
import type { FfmpegProgress, TaskResult } from '../../../common/media'
import type { BatchRenderProgress, ComboSpec } from '../../../common/videos'
import { FfmpegError, InvalidInputError } from '../../lib/errors'
import { makeFolder, removeQuietly } from '../../lib/files'
import { AAC } from '../../lib/media/sound'
import {
  describeFailure,
  failureText,
  intoTaskResult,
  logFailure,
} from '../../lib/media/taskResult'
import { type Tracks, tracksOf } from '../../lib/media/tracks'
import { writeNew } from '../../lib/media/wholeFile'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { finishedTracks } from '../../services/finishedTracks'
import { recommendedConcurrency } from '../../services/HardwareAccel'
import { ProjectRegistry } from '../../services/ProjectRegistry'
import { asTask, type Task, TaskState } from '../../services/TaskState'
import { joinAsTheyAre } from './joinAsTheyAre'
import { joinClips } from './joinClips'
import {
  type BatchRenderOptions,
  endWithVoice,
  leaveAt,
  totalSecs,
  wholePictures,
} from './renderArgs'
import { StorageManager } from './StorageManager'
import { vgDebug } from './videoGenLog'

const FINISHED = { percent: 100, fps: 0, speed: '', time_elapsed: '' }

/** Seconds by which a video may differ from the sum of its clips. */
const TOLERANCE_SECS = 0.1

interface BatchRequest {
  batchId: string
  specs: ComboSpec[]
  projectDir: string
  outputDir: string
  options: BatchRenderOptions
}

/**
 * Starting and cancelling both build the task id here; if they differed, a cancel would not find
 * the running batch.
 */
const batchTask = (batchId: string) => `batch-${batchId}`

/**
 * Renders the planned videos, several at once. Every one gets a result, in the order of the specs;
 * one that fails doesn't stop the others.
 */
export function generateBatch(
  request: BatchRequest,
  onProgress: (progress: FfmpegProgress) => void,
  onBatchProgress: (progress: BatchRenderProgress) => void,
) {
  const { batchId, specs, projectDir, outputDir, options } = request
  const taskId = batchTask(batchId)
  const total = specs.length
  const concurrency = recommendedConcurrency()
  const sound = `keepAudio=${options.keepAudio}, voiceAudio=${options.voiceAudio}`
  const phase = `RENDER phase - batch ${batchId}: ${total} outputs, concurrency=${concurrency}`
  vgDebug(`──── ${phase}, ${sound} ────`)

  // `scratch` holds the encoded voice-overs that the cache hands out by path, so it has to last
  // until the last video is done.
  const renderAll = Effect.fnUntraced(function* (batch: Task, scratch: string) {
    // Done once, before the first render: a failure here ends the whole batch, and every spec gets
    // that same failure.
    yield* ProjectRegistry.use(({ inProject }) =>
      inProject(projectDir, () => makeFolder(outputDir)),
    )
    // Nothing is pushed out of the caches, as a voice-over that was dropped would have to be
    // encoded again. They are new for each batch.
    const capacity = Number.POSITIVE_INFINITY
    const known: Known = {
      lengths: yield* Cache.make({ capacity, lookup: tracksOf }),
      voices: yield* Cache.make({ capacity, lookup: encodeVoice(scratch) }),
    }
    const storage = yield* StorageManager
    const made = yield* storage.loadMadeVideos(projectDir)

    // Renders that run side by side share this counter and `made`. Neither needs a lock, because
    // no `yield*` comes between reading and writing them.
    let completed = 0
    const render = Effect.fnUntraced(function* (spec: ComboSpec) {
      // Met by specs whose turn comes after a cancel. They get no task and no progress report, and
      // the count at the end finds them by this same word.
      if (batch.isCancelled()) {
        vgDebug(`[spec ${spec.output_name}] skipped (batch cancelled)`)
        return failedResult(spec, { error: 'cancelled' })
      }
      // `Effect.exit` turns a failure into a value; without it the first bad video would end
      // `forEach` and the other videos with it.
      const exit = yield* asTask(`${taskId}-${spec.id}`, [], ({ id, untilCancelled }) => {
        const task: Cancellable = {
          id,
          // Nested, so that cancelling either this video's task or the whole batch ends the work.
          untilCancelled: (work) => batch.untilCancelled(untilCancelled(work)),
        }
        return processVideo(spec, request, known, task, onProgress)
      }).pipe(Effect.exit)
      // Only finished videos count, since later plans use these numbers to put off repeats and to
      // choose the first number for names. The video is there even when the record can't be saved,
      // so that failure is ignored.
      if (Exit.isSuccess(exit)) {
        made[spec.signature] = (made[spec.signature] ?? 0) + 1
        yield* Effect.ignore(storage.saveMadeVideos(projectDir, made))
      }
      completed++
      const ended = Exit.isSuccess(exit) ? 'ok' : 'fail'
      vgDebug(`progress ${completed}/${total} - ${spec.output_name} ${ended}`)
      if (!batch.isCancelled()) {
        onBatchProgress({ batch_id: batchId, completed, total, current_task_id: spec.id })
      }
      return intoTaskResult(spec.id, Exit.isSuccess(exit) ? exit.value : '', exit)
    })

    const results = yield* Effect.forEach(specs, render, { concurrency })
    const ok = results.filter(({ success }) => success).length
    const skipped = results.filter(({ error }) => error === 'cancelled').length
    // Of 10 specs with 6 ok and 3 cancelled, 1 counts as failed.
    const counts = `${ok} ok / ${total - ok - skipped} failed / ${skipped} cancelled (of ${total})`
    vgDebug(`════════ DONE - ${counts} ════════`)
    return results
  })

  return asTask(taskId, [projectDir, outputDir], (batch) =>
    inScratchFolder('voices', (scratch) => renderAll(batch, scratch)),
  ).pipe(
    Effect.catchCause((cause) => {
      // Reached when something fails outside the single renders, such as making the output folder.
      // Each spec still gets a result, so the caller has as many results as specs.
      logFailure(taskId, cause)
      const failure = describeFailure(cause)
      vgDebug(`════════ ABORTED - batch effect failed: ${failure.error} ════════`)
      return Effect.succeed(specs.map((spec) => failedResult(spec, failure)))
    }),
  )
}

const failedResult = (
  { id }: ComboSpec,
  failure: Pick<TaskResult, 'error' | 'problem'>,
): TaskResult => ({ task_id: id, output_path: '', success: false, ...failure })

/** Ends the running videos at once; those not begun are left out. */
export function cancelBatch(batchId: string) {
  vgDebug(`>>> CANCEL requested (Huỷ) for batch ${batchId}`)
  // Specs that still wait notice this through `isCancelled`, running ones through
  // `untilCancelled`.
  return TaskState.useSync((tasks) => void tasks.cancelTask(batchTask(batchId)))
}

type Cancellable = Pick<Task, 'id' | 'untilCancelled'>

/**
 * Renders one video and answers its path, which has another number where the planned name is taken
 * by then. A failure leaves nothing behind. Once the video takes its name it can't be cancelled any
 * more: it would be there, and nobody would know of it.
 */
const processVideo = Effect.fnUntraced(function* (
  spec: ComboSpec,
  { projectDir, outputDir, options }: BatchRequest,
  known: Known,
  task: Cancellable,
  onProgress: (progress: FfmpegProgress) => void,
) {
  const { id, output_name: name, video_segments, audio_segments } = spec
  // A spec planned without voice-overs has an empty list, and is rendered as if the option were
  // off.
  const voiceAudio = options.voiceAudio && audio_segments.length > 0
  const trace = (message: string) => vgDebug(`[spec ${name}] ${message}`)

  const render = Effect.fnUntraced(function* (partial: string, folder: string) {
    trace(`probing durations of ${video_segments.length} segments…`)
    const clips = yield* playedClips(spec, known.lengths)
    const voice = voiceAudio ? yield* voiceOf(spec, known.lengths) : null
    const played = voice === null ? clips : endWithVoice(clips, voice.secs)
    // Only described here: no voice-over is encoded and nothing is joined before the `yield*`
    // further down, which is passed over when sounds are to be mixed.
    const joinReady = Effect.gen(function* () {
      const pieces = played.map(({ path, secs }) => ({ path, secs: wholePictures(secs) }))
      // Without a voice-over the clips bring their own sound, or there is none when it isn't kept.
      const ownSounds = options.keepAudio ? pieces : []
      const sounds = voice === null ? ownSounds : yield* encodedVoices(voice.paths, known)
      return yield* joinAsTheyAre(task.id, pieces, sounds, partial, onProgress)
    })
    const parts = { clips: played, voice, sound: options }
    const joinOthers = joinClips(task.id, parts, partial, { folder, onProgress, trace })
    const isMixed = voiceAudio && options.keepAudio
    // A voice-over together with the clips' own sound goes straight to `joinClips`. In the other
    // cases null means that the clips could not be joined as they are, and only then does
    // `joinOthers` run.
    const readySecs = isMixed ? null : yield* joinReady
    if (readySecs !== null) trace('joined as they are')
    const secs = readySecs ?? (yield* joinOthers)
    const hasSound = voiceAudio || options.keepAudio
    // Sound is expected to last as long as the picture, and undefined stands for a video without
    // sound. The check comes while the file is still partial, so a failure keeps it from taking
    // its name.
    const planned = { pictureSecs: secs, soundSecs: hasSound ? secs : undefined }
    yield* finishedTracks(partial, planned, TOLERANCE_SECS)
  })
  // `untilCancelled` covers the render alone, not what `writeNew` does with the partial file
  // afterwards.
  const renderIn = (folder: string) =>
    writeNew(
      join(outputDir, name),
      (partial) => task.untilCancelled(render(partial, folder)),
      folder,
      (file_path) => onProgress({ ...FINISHED, task_id: task.id, file_path }),
    )

  trace(`START - ${video_segments.length} video segs, ${audio_segments.length} audio segs`)
  // Both names are checked before they become part of a path. The folder is removed however the
  // render ends: by success, failure or cancelling.
  return yield* checkNames(id, name).pipe(
    Effect.andThen(
      Effect.acquireUseRelease(makeTaskFolder(projectDir, id), renderIn, removeQuietly),
    ),
    Effect.tap((path) => Effect.sync(() => trace(`✓ complete → ${path}`))),
    Effect.tapCause((cause) => Effect.sync(() => trace(`✗ FAILED - ${failureText(cause)}`))),
  )
})

/**
 * Another batch may render the same plan at the same time, so each video has a folder of its own. The
 * `mkdtemp` of Node.js fails on Windows where the path gets long.
 */
const makeTaskFolder = (projectDir: string, id: string) =>
  tryIo(async () => {
    const folder = join(projectDir, '.tmp', `task_${id}_${randomUUID()}`)
    await makeFolder(folder)
    return folder
  })

type Lengths = Cache.Cache<string, Tracks, FfmpegError>

/** What is done once, however many videos a clip or a voice-over plays in. */
interface Known {
  /**
   * Keyed by path. One entry has the lengths of both picture and sound, so a file is probed once
   * for the two.
   */
  lengths: Lengths
  /** The files of encoded voice-overs. */
  voices: Cache.Cache<string, string, FfmpegError>
}

const encodeVoice = (scratch: string) =>
  Effect.fnUntraced(function* (path: string) {
    const runner = yield* FfmpegRunner
    // The name is random because voice-overs from different folders may be called the same.
    const encoded = join(scratch, `${randomUUID()}.m4a`)
    yield* runner.inTurn(runner.runSimple(['-i', path, ...AAC, encoded]))
    return encoded
  })

/**
 * The length is that of the original file, which `voiceOf` has already put in the cache.
 */
const encodedVoices = (paths: string[], { lengths, voices }: Known) =>
  Effect.forEach(paths, (path) =>
    Effect.all({ path: Cache.get(voices, path), secs: secsOf(lengths, 'soundSecs')(path) }),
  )

const secsOf = (lengths: Lengths, track: keyof Tracks) =>
  Effect.fnUntraced(function* (path: string) {
    const secs = (yield* Cache.get(lengths, path))[track]
    // `||` refuses 0 as well as a missing track, so a file without the wanted picture or sound
    // fails the video that plays it.
    return secs || (yield* new FfmpegError({ message: `${path} could not be read` }))
  })

/**
 * Outpoints stand at the same places as the segments, and a missing or null entry plays the clip
 * whole. With `[null, 6.8, 1]` the first clip plays to its end, the second is left at 6.8 s and
 * the third at 1 s.
 */
function playedClips({ video_segments, video_outpoints = [] }: ComboSpec, lengths: Lengths) {
  const pictureSecs = secsOf(lengths, 'pictureSecs')
  return Effect.forEach(video_segments, (path, index) =>
    pictureSecs(path).pipe(
      Effect.map((secs) => leaveAt(path, secs, video_outpoints[index] ?? null)),
    ),
  )
}

const voiceOf = ({ audio_segments: paths }: ComboSpec, lengths: Lengths) =>
  Effect.forEach(paths, secsOf(lengths, 'soundSecs')).pipe(
    Effect.map((secs) => ({ paths, secs: totalSecs(secs) })),
  )

/** They become paths inside the project, and one of them is removed afterwards. */
const checkNames = (...names: string[]) => {
  // Matches a slash or backslash anywhere, the empty name, and names of dots alone such as `..`;
  // `video_4.mp4` passes.
  const bad = names.find((name) => /[/\\]|^\.*$/.test(name))
  return bad === undefined
    ? Effect.void
    : Effect.fail(new InvalidInputError({ message: `"${bad}" can't be the name of a file.` }))
}
