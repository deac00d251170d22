import { Effect } from 'effect'
import type { FfmpegError } from '../../lib/errors'
import {
  mainTracks,
  type ProbeOutput,
  parseProbeResult,
  shownSize,
} from '../../lib/media/probeResult'
import { having } from '../../lib/media/readThrough'
import { AAC, FROM_START } from '../../lib/media/sound'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { fillFrame } from '../../services/fillFrame'
import { finishedTracks } from '../../services/finishedTracks'
import { HardwareAccel, hwaccelDecodeArgs } from '../../services/HardwareAccel'
import { sizeWithin } from './sizeWithin'
import { fromStart } from './soundCopy'

/** In pixels: as much as the editors show. */
const LONGEST_EDGE = 1280

/** The picture at any time is had after few others, and the page finds many for its timelines. */
const PICTURES_PER_KEY_FRAME = 30

/** An hour takes a gigabyte. */
const USUAL_BYTES_PER_SEC = 300_000

/** Looks at a film, and says how a small copy of it is made. */
export const planFilmCopy = Effect.fnUntraced(function* (path: string) {
  const runner = yield* FfmpegRunner
  const source = yield* runner.look(path).pipe(having('video'))
  const args = yield* filmCopyArgs(path, source)
  const { duration_secs } = parseProbeResult(path, source)
  return {
    name: 'copy.mp4',
    recipe: args,
    bytes: duration_secs * USUAL_BYTES_PER_SEC,
    make: (file: string, taskId: string, tell: (percent: number) => void) =>
      withFastDecoder((decoder) =>
        runner.run(taskId, [...decoder, ...args, file], duration_secs * 1e6, ({ percent }) =>
          tell(percent),
        ),
      ),
    check: (file: string) => finishedTracks(file, { pictureSecs: null }, 0),
  }
})

/** Of a large film, decoding takes most of the time. Not every film suits the graphics card. */
const withFastDecoder = Effect.fnUntraced(function* <R>(
  make: (decoder: string[]) => Effect.Effect<void, FfmpegError, R>,
) {
  const decoder = hwaccelDecodeArgs(
    yield* HardwareAccel.use((hardware) => hardware.detectHwEncoder),
  )
  yield* make(decoder).pipe(
    Effect.catchIf(
      ({ reason }) => decoder.length > 0 && reason !== 'DISK_FULL',
      () => make([]),
    ),
  )
})

/** The same pictures at the same times, counted as where the film is cut. */
const filmCopyArgs = Effect.fnUntraced(function* (path: string, source: ProbeOutput) {
  const { video, audio } = mainTracks(source)
  const { width, height } = sizeWithin(LONGEST_EDGE, shownSize(video))
  const fill = yield* fillFrame(path, source, width, height)
  return [
    ...fromStart(path, source),
    ...['-map', `0:${video?.index}`, '-vf', fill],
    // Else times are rounded to the usual rate, which phones don't keep.
    ...['-fps_mode', 'passthrough', '-enc_time_base', '1:90000'],
    ...['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '26', '-g', `${PICTURES_PER_KEY_FRAME}`],
    // With B-frames, the browser stops at the next picture in one of 25 places of a phone's film.
    ...['-bf', '0'],
    ...(audio ? ['-map', `0:${audio.index}`, '-af', FROM_START, ...AAC] : []),
  ]
})
