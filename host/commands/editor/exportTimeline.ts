import { access, constants, mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import type { EditorExportInput, EditorExportProgress, ExportFormat } from '../../../common/editor'
import {
  DEFAULT_AUDIO_BITRATE,
  DEFAULT_FPS,
  DEFAULT_HEIGHT,
  DEFAULT_WIDTH,
  type TaskResult,
} from '../../../common/media'
import { intoTaskResult, type TypedError } from '../../lib/media/taskResult'
import { finishedTracks, removeQuietly, writeWhole } from '../../lib/media/wholeFile'
import { tryIo } from '../../lib/tryIo'
import { inFolder } from '../../lib/whileAnswering'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { recommendedConcurrency } from '../../services/HardwareAccel'
import { asTask } from '../../services/TaskState'
import { buildAudioChain } from './audioChain'
import { prepareClip } from './prepareClip'
import { buildVideoChain } from './videoChain'

const NO_CLIPS = 'No clips to export'

/** Seconds by which a finished file may differ from its timeline. */
const TOLERANCE_SECS = 0.1

/** Renders the timeline of the video editor to one file; the answer says how it ended. */
export function exportTimeline(
  taskId: string,
  input: EditorExportInput,
  onProgress: (progress: EditorExportProgress) => void,
) {
  const { clips, output_path } = input
  if (clips.length === 0) {
    const failed: TaskResult = { task_id: taskId, output_path, success: false, error: NO_CLIPS }
    return Effect.succeed(failed)
  }
  const tell = (percent: number) =>
    onProgress({
      ...{ task_id: taskId, stage: 'encoding', clip_index: 0, clip_count: clips.length },
      percent,
    })
  return asTask(taskId, [output_path], (task) =>
    task.untilCancelled(
      Effect.acquireUseRelease(
        tryIo(() => mkdtemp(join(tmpdir(), 'quorvane-editor-'))),
        (scratch) => render(taskId, input, scratch, tell),
        removeQuietly,
      ),
    ),
  ).pipe(
    Effect.exit,
    Effect.map((exit) => intoTaskResult(taskId, output_path, exit)),
  )
}

const isAudioOnly = (format?: ExportFormat) => format === 'mp3' || format === 'wav'

const render = Effect.fnUntraced(function* (
  taskId: string,
  { clips, output_path, format, ...wanted }: EditorExportInput,
  scratch: string,
  tell: (percent: number) => void,
) {
  tell(0)
  // If it can't be written, FFmpeg would seem to speak of the clips.
  yield* inFolder(dirname(output_path), () => access(dirname(output_path), constants.W_OK))

  const { width = DEFAULT_WIDTH, height = DEFAULT_HEIGHT, fps = DEFAULT_FPS } = wanted
  const canvas = { width, height, fps }
  const hasPicture = !isAudioOnly(format)
  const timelineSecs = Math.max(...clips.map((clip) => clip.start_sec + clip.duration_sec))
  const frames = Math.max(1, Math.round(timelineSecs * fps))
  const secs = hasPicture ? frames / fps : timelineSecs

  const runner = yield* FfmpegRunner
  const prepared = yield* Effect.forEach(
    clips,
    (clip, index) =>
      prepareClip(
        hasPicture ? clip : { ...clip, visual: undefined },
        join(scratch, `${index}`),
        fps,
      ),
    { concurrency: recommendedConcurrency() },
  )

  const inputs: string[][] = []
  const addInput = (args: string[]) => inputs.push(args) - 1
  const layers = prepared.flatMap(({ layer }) => layer ?? [])
  const sounds = prepared.flatMap(({ sound }) => sound ?? [])
  const video = hasPicture && buildVideoChain(layers, canvas, frames, addInput)
  const audio = buildAudioChain(sounds, secs, addInput)
  const graph = join(scratch, 'filter.txt')
  const statements = [...(video ? video.filters : []), ...audio.filters]
  yield* tryIo(() => writeFile(graph, statements.join(';\n')))

  const outputArgs = [
    ...(video ? ['-map', `[${video.outLabel}]`] : []),
    ...['-map', `[${audio.outLabel}]`, ...outputCodecArgs(format)],
  ]
  yield* writeWhole(output_path, (partial) => {
    const encode = (graphOption: string) =>
      runner.run(
        taskId,
        [...inputs.flat(), graphOption, graph, ...outputArgs, partial],
        Math.trunc(secs * 1e6),
        ({ percent }) => tell(percent),
      )
    return runner
      .inTurn(withEitherName(encode))
      .pipe(
        Effect.andThen(
          finishedTracks(
            partial,
            { soundSecs: secs, ...(hasPicture ? { pictureSecs: secs } : {}) },
            TOLERANCE_SECS,
          ),
        ),
      )
  })
})

/** FFmpeg 7 brought a new name for the option that names the graph, and is to lose the old one. */
const withEitherName = <R>(encode: (option: string) => Effect.Effect<void, TypedError, R>) =>
  encode('-filter_complex_script').pipe(
    Effect.catchIf(
      ({ message }) => message.includes('Option not found'),
      () => encode('-/filter_complex'),
    ),
  )

export const outputCodecArgs = (format?: ExportFormat) => {
  if (format === 'wav') return ['-c:a', 'pcm_s16le']
  if (format === 'mp3') return ['-c:a', 'libmp3lame', '-b:a', DEFAULT_AUDIO_BITRATE]
  return [
    ...['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '20'],
    ...['-c:a', 'aac', '-b:a', DEFAULT_AUDIO_BITRATE],
    ...['-movflags', '+faststart'],
  ]
}
