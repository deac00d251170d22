import { dirname } from 'node:path'
import { Effect } from 'effect'
import {
  type ConcatInput,
  DEFAULT_AUDIO_BITRATE,
  DEFAULT_FPS,
  DEFAULT_HEIGHT,
  DEFAULT_WIDTH,
  type FfmpegProgress,
  type FfmpegStatus,
  type MediaDuration,
  type MediaInfo,
  type MuxInput,
  type NormalizeAudioInput,
  type NormalizeVideoInput,
  type TrimAudioInput,
} from '../../../common/media'
import { FfmpegError } from '../../lib/errors'
import { makeFolder, removeQuietly } from '../../lib/files'
import { log } from '../../lib/log'
import { type Ends, having, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import type { TypedError } from '../../lib/media/taskResult'
import type { Tracks } from '../../lib/media/tracks'
import { checkTracks, type Planned, SOME_SOUND, writeWhole } from '../../lib/media/wholeFile'
import { runProgram } from '../../lib/programs/runProgram'
import { orFallback, tryIo } from '../../lib/tryIo'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { FfmpegSidecar } from '../../services/FfmpegSidecar'
import { HardwareAccel, recommendedConcurrency, SOFTWARE } from '../../services/HardwareAccel'
import { asFileTask } from '../../services/TaskState'
import {
  buildAudioNormalizeArgs,
  buildVideoNormalizeArgs,
  describeSource,
  shouldLoudnorm,
} from './normalizeArgs'
import { fitsBehind } from './sameFormat'

type OnProgress = (progress: FfmpegProgress) => void

/** Whether both programs are there and start. */
export const checkFfmpeg = Effect.gen(function* () {
  const { ffmpegPath, ffprobePath } = yield* FfmpegSidecar
  const status: FfmpegStatus = {
    available: false,
    ffmpeg_path: ffmpegPath ?? '',
    ffprobe_path: ffprobePath ?? '',
    ffmpeg_version: null,
    ffprobe_version: null,
    error: null,
  }
  if (ffmpegPath === null || ffprobePath === null) {
    log.warn('[ffmpeg] sidecar missing', { ffmpegPath, ffprobePath })
    return { ...status, error: 'FFmpeg is not installed yet' }
  }
  const [ffmpeg, ffprobe] = yield* Effect.all(
    [probeBinaryVersion(ffmpegPath), probeBinaryVersion(ffprobePath)],
    { concurrency: 'unbounded' },
  )
  status.ffmpeg_version = ffmpeg.version
  if (ffmpeg.error !== null) {
    log.error('[ffmpeg] version probe failed', ffmpegPath, ffmpeg.error)
    return { ...status, error: ffmpeg.error }
  }
  if (ffprobe.error !== null) {
    log.error('[ffprobe] version probe failed', ffprobePath, ffprobe.error)
    return { ...status, error: ffprobe.error }
  }
  log.info('[ffmpeg] sidecar ready', ffmpeg.version, ffprobe.version)
  return { ...status, available: true, ffprobe_version: ffprobe.version }
})

const probeBinaryVersion = (path: string) =>
  runProgram(path, ['-version']).pipe(
    Effect.timeout('60 seconds'),
    Effect.map(({ code, signal, stdout, stderr }) => {
      const [version = ''] = stdout.trim().split('\n')
      if (code !== 0) return failed(`failed to run ${path} -version: ended with ${signal ?? code}`)
      if (version !== '') return { version: version.trim(), error: null }
      return failed(`${path} -version produced only stderr: ${stderr.trim()}`)
    }),
    Effect.catch(({ message }) =>
      Effect.succeed(failed(`failed to run ${path} -version: ${message}`)),
    ),
  )

const failed = (error: string) => ({ version: null, error })

/** What a file holds; all unknown when it can't be read. */
export const probeMedia = (path: string) =>
  FfmpegRunner.use((runner) => runner.probe(path)).pipe(
    orFallback<MediaInfo>('probe_media', {
      path,
      video_codec: null,
      audio_codec: null,
      width: null,
      height: null,
      fps: null,
      sample_rate: null,
      channels: null,
      duration_secs: 0,
      pixel_format: null,
    }),
  )

export const getMediaDuration = (path: string) =>
  FfmpegRunner.use((runner) => runner.getDuration(path)).pipe(
    orFallback('get_media_duration', 0),
    Effect.map((duration_secs): MediaDuration => ({ path, duration_secs })),
  )

export const detectHardware = HardwareAccel.use((hardware) => hardware.detectHwEncoder)

export const normalizeVideo = (
  taskId: string,
  { input_path, output_path, ...wanted }: NormalizeVideoInput,
  onProgress: OnProgress,
) => {
  const { width = DEFAULT_WIDTH, height = DEFAULT_HEIGHT, fps = DEFAULT_FPS } = wanted
  return writeFileTask(taskId, output_path, onProgress, (runner) =>
    runner.inspect(input_path).pipe(
      having('video'),
      Effect.map((output) => {
        const source = describeSource(input_path, output)
        const { pictureSecs } = source
        return {
          args: buildVideoNormalizeArgs(source, {
            encoder: SOFTWARE,
            hwDecode: false,
            toneMap: source.colours.isHdr,
            loudnorm: shouldLoudnorm(source),
            format: { width, height, fps },
          }),
          secs: pictureSecs,
          planned: { pictureSecs, soundSecs: pictureSecs },
          encodesPicture: true,
        }
      }),
    ),
  )
}

export const normalizeAudio = (
  taskId: string,
  { input_path, output_path, sample_rate, channels }: NormalizeAudioInput,
  onProgress: OnProgress,
) =>
  writeFileTask(taskId, output_path, onProgress, (runner) =>
    runner.inspect(input_path).pipe(
      having('audio'),
      Effect.map((output) => ({
        args: buildAudioNormalizeArgs(describeSource(input_path, output), sample_rate, channels),
        secs: output.read.soundSecs,
        planned: SOME_SOUND,
      })),
    ),
  )

export const trimAudio = (taskId: string, input: TrimAudioInput, onProgress: OnProgress) =>
  writeFileTask(taskId, input.output_path, onProgress, (runner) =>
    Effect.gen(function* () {
      yield* tryIo(() => makeFolder(dirname(input.output_path)))
      const { input_path, start_seconds: start = 0, duration_seconds } = input
      const source = yield* runner
        .inspect(input_path, { start, end: start + duration_seconds })
        .pipe(having('audio'))
      const secs = Number(source.format?.duration) || null
      return { args: trimAudioArgs(input), secs, planned: SOME_SOUND }
    }),
  )

export const trimAudioArgs = (input: TrimAudioInput) => {
  const { input_path, start_seconds = 0, duration_seconds, fade_seconds: fade = 0 } = input
  const fadeOut = Math.max(0, duration_seconds - fade)
  return [
    // Before the input, so that FFmpeg seeks instead of decoding from the start.
    ...(start_seconds > 0 ? ['-ss', String(start_seconds)] : []),
    ...['-i', input_path, '-map', '0:a:0', '-t', String(duration_seconds)],
    ...(fade > 0 ? ['-af', `afade=t=in:st=0:d=${fade},afade=t=out:st=${fadeOut}:d=${fade}`] : []),
    ...['-c:a', 'pcm_s16le'],
  ]
}

/** Joins files that have one format, without encoding them again. */
export function concatSegments(taskId: string, { segments, output_path }: ConcatInput) {
  const listFile = `${output_path}.concat.txt`
  return writeFileTask(taskId, output_path, noProgress, (runner) =>
    Effect.gen(function* () {
      yield* runner.writeConcatList(segments, listFile)
      const concurrency = recommendedConcurrency()
      const files = yield* Effect.forEach(segments, (path) => runner.inspect(path), { concurrency })
      const misfit = files.findIndex((file) => !fitsBehind(files[0] ?? file, file))
      if (misfit >= 0) {
        const message = `${segments[misfit]} can't be joined: its format differs from the first file's`
        return yield* new FfmpegError({ message })
      }
      return {
        args: ['-f', 'concat', '-safe', '0', '-i', listFile, '-c', 'copy'],
        secs: null,
        planned: joinedTracks(files.map(({ read }) => read)),
        toleranceSecs: segments.length * SOURCE_TOLERANCE_SECS,
      }
    }),
  ).pipe(Effect.ensuring(removeQuietly(listFile)))
}

/** FFmpeg begins each file where the last track of the one before ends. */
function joinedTracks(files: Ends[]): Planned {
  const last = files.at(-1)
  const start = files.slice(0, -1).reduce((secs, file) => secs + file.fileSecs, 0)
  const endOf = (track: keyof Tracks) => (last?.[track] ? start + last[track] : undefined)
  return { pictureSecs: endOf('pictureSecs'), soundSecs: endOf('soundSecs') }
}

/** Puts a sound under a picture; the shorter one ends both. */
export const muxAudioVideo = (
  taskId: string,
  { video_path, audio_path, output_path, audio_bitrate = DEFAULT_AUDIO_BITRATE }: MuxInput,
  onProgress: OnProgress,
) =>
  writeFileTask(taskId, output_path, onProgress, (runner) =>
    Effect.gen(function* () {
      const video = yield* runner.inspect(video_path).pipe(having('video'))
      yield* runner.inspect(audio_path).pipe(having('audio'))
      return {
        args: [
          ...['-i', video_path, '-i', audio_path, '-map', '0:V:0', '-map', '1:a:0'],
          ...['-c:v', 'copy', '-c:a', 'aac', '-b:a', audio_bitrate],
          ...['-shortest', '-movflags', '+faststart'],
        ],
        secs: video.read.pictureSecs,
        planned: { pictureSecs: null, soundSecs: null },
      }
    }),
  )

interface FileTask {
  /** All but the output. */
  args: string[]
  /** What the progress is measured by; null when unknown. */
  secs: number | null
  planned: Planned
  toleranceSecs?: number
  /** That takes long, so that it waits for its turn. */
  encodesPicture?: boolean
}

/** Has FFmpeg write one file under the page's task id; the answer says how it ended. */
const writeFileTask = <E extends TypedError, R>(
  taskId: string,
  outputPath: string,
  onProgress: OnProgress,
  prepare: (runner: FfmpegRunner['Service']) => Effect.Effect<FileTask, E, R>,
) => {
  const write = Effect.gen(function* () {
    const runner = yield* FfmpegRunner
    const task = yield* prepare(runner)
    const { args, secs, planned, toleranceSecs = SOURCE_TOLERANCE_SECS } = task
    const totalUs = secs === null ? null : Math.trunc(secs * 1e6)
    yield* writeWhole(outputPath, (partial) => {
      const run = runner.run(taskId, [...args, partial], totalUs, onProgress)
      const result = runner.inspect(partial).pipe(Effect.map(({ read }) => read))
      return (task.encodesPicture ? runner.inTurn(run) : run).pipe(
        Effect.andThen(checkTracks(result, planned, toleranceSecs)),
      )
    })
  })
  return asFileTask(taskId, outputPath, write)
}

const noProgress = () => {}
