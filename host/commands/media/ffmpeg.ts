/*
 * Checks that the FFmpeg programs start, tells what a media file holds, and cuts a part out of a
 * sound. Checking and probing turn the failures they expect into plain values, a status with an
 * `error` or a `MediaInfo` of unknowns, so that callers needn't catch them. Trimming runs as a
 * task on its output file: it inspects the source, encodes to a partial path and checks the tracks
 * of the result.
 */
import { dirname } from 'node:path'
import { Effect } from 'effect'
import type {
  FfmpegProgress,
  FfmpegStatus,
  MediaDuration,
  MediaInfo,
  TrimAudioInput,
} from '../../../common/media'
import { makeFolder } from '../../lib/files'
import { log } from '../../lib/log'
import { having, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import { writeWhole } from '../../lib/media/wholeFile'
import { runProgram } from '../../lib/programs/runProgram'
import { orFallback, tryIo } from '../../lib/tryIo'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { FfmpegSidecar } from '../../services/FfmpegSidecar'
import { finishedTracks, SOME_SOUND } from '../../services/finishedTracks'
import { HardwareAccel } from '../../services/HardwareAccel'
import { asFileTask } from '../../services/TaskState'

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
  // One missing program is enough to stop here. The paths are still reported, with an empty string
  // for the missing one.
  if (ffmpegPath === null || ffprobePath === null) {
    log.warn('[ffmpeg] sidecar missing', { ffmpegPath, ffprobePath })
    return { ...status, error: 'FFmpeg is not installed yet' }
  }
  // Both start at once. A program that fails gives a value with an `error`, so it doesn't cut the
  // other's check short.
  const [ffmpeg, ffprobe] = yield* Effect.all(
    [probeBinaryVersion(ffmpegPath), probeBinaryVersion(ffprobePath)],
    { concurrency: 'unbounded' },
  )
  // Noted before either error is looked at, so that it is kept when only ffprobe fails.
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

/**
 * Each outcome becomes a version or an error, never both. A program that can't be run or takes
 * over 60 seconds ends in the `catch` below, with the message of that failure.
 */
const probeBinaryVersion = (path: string) =>
  runProgram(path, ['-version']).pipe(
    Effect.timeout('60 seconds'),
    Effect.map(({ code, signal, stdout, stderr }) => {
      // The version is the first line of stdout: "version 7\nbuilt" gives "version 7". The default
      // covers the type only, as splitting gives at least one part.
      const [version = ''] = stdout.trim().split('\n')
      // A program that was ended by a signal is described by that signal, else by its exit code.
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

/**
 * A file that can't be read has a duration of 0 here, as in the fallback of `probeMedia`.
 */
export const getMediaDuration = (path: string) =>
  Effect.map(probeMedia(path), ({ duration_secs }): MediaDuration => ({ path, duration_secs }))

export const detectHardware = HardwareAccel.use((hardware) => hardware.detectHwEncoder)

/** Cuts a part out of a sound. */
export const trimAudio = (
  taskId: string,
  input: TrimAudioInput,
  onProgress: (progress: FfmpegProgress) => void,
) => {
  // The order matters: the output's folder has to exist before FFmpeg writes to it, and a source
  // without sound should fail before anything is encoded.
  const trim = Effect.gen(function* () {
    const { input_path, output_path, start_seconds: start = 0, duration_seconds } = input
    yield* tryIo(() => makeFolder(dirname(output_path)))
    const runner = yield* FfmpegRunner
    const source = yield* runner
      .inspect(input_path, { start, end: start + duration_seconds })
      .pipe(having('audio'))
    // In microseconds: 2.5 s gives 2500000. A missing or unreadable duration gives NaN, which
    // becomes `null` as 0 does, so progress has no false total.
    const totalUs = Math.trunc(Number(source.format?.duration) * 1e6) || null
    yield* writeWhole(output_path, (partial) =>
      runner
        .run(taskId, [...trimAudioArgs(input), partial], totalUs, onProgress)
        .pipe(Effect.andThen(finishedTracks(partial, SOME_SOUND, SOURCE_TOLERANCE_SECS))),
    )
  })
  return asFileTask(taskId, input.output_path, [input.input_path], trim)
}

/**
 * Leaves the output path to the caller, who must put it last. Of several sound tracks, the first
 * is taken.
 */
export const trimAudioArgs = (input: TrimAudioInput) => {
  const { input_path, start_seconds = 0, duration_seconds, fade_seconds: fade = 0 } = input
  // The fade out ends with the part: 10 s with a fade of 2 s begins it at 8. A fade longer than
  // the part begins at 0.
  const fadeOut = Math.max(0, duration_seconds - fade)
  return [
    // Before the input, so that FFmpeg seeks instead of decoding from the start.
    ...(start_seconds > 0 ? ['-ss', String(start_seconds)] : []),
    ...['-i', input_path, '-map', '0:a:0', '-t', String(duration_seconds)],
    ...(fade > 0 ? ['-af', `afade=t=in:st=0:d=${fade},afade=t=out:st=${fadeOut}:d=${fade}`] : []),
    ...['-c:a', 'pcm_s16le'],
  ]
}
