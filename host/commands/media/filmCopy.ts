import { Effect } from 'effect'
import { DEFAULT_AUDIO_BITRATE } from '../../../common/media'
import type { FfmpegError } from '../../lib/errors'
import { mixSeen } from '../../lib/media/filters'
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
import { transparencyOf } from '../../services/transparency'
import { sizeWithin } from './sizeWithin'
import { fromStart } from './soundCopy'

/** In pixels: as much as the editors show. */
const LONGEST_EDGE = 1280

/** The picture at any time is had after few others, and the page finds many for its timelines. */
const PICTURES_PER_KEY_FRAME = 30

/** An hour takes a gigabyte. */
const USUAL_BYTES_PER_SEC = 300_000

interface StoredAs {
  name: string
  pictures: string[]
  sound: string[]
}

const SOLID: StoredAs = {
  name: 'copy.mp4',
  pictures: [
    // Else times are rounded to the usual rate, which phones don't keep.
    ...['-fps_mode', 'passthrough', '-enc_time_base', '1:90000'],
    ...['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '26', '-g', `${PICTURES_PER_KEY_FRAME}`],
    // With B-frames, the browser stops at the next picture in one of 25 places of a phone's film.
    ...['-bf', '0'],
  ],
  sound: ['-af', FROM_START, ...AAC],
}

/** The one form in which browsers know transparency. */
const CLEAR: StoredAs = {
  name: 'copy.webm',
  pictures: [
    ...['-fps_mode', 'passthrough', '-enc_time_base:v', '1:1000'],
    ...['-c:v', 'libvpx-vp9', '-deadline', 'realtime', '-cpu-used', '8', '-row-mt', '1'],
    ...['-crf', '30', '-b:v', '0', '-auto-alt-ref', '0'],
    // What is transparent has key pictures of its own; with these, both are at the same times.
    ...['-g', `${PICTURES_PER_KEY_FRAME}`, '-keyint_min', `${PICTURES_PER_KEY_FRAME}`],
  ],
  sound: [
    // Opus begins so much before the sound, and the pictures would have to wait for it.
    ...['-af', `${FROM_START},asetpts=PTS+0.0065/TB`],
    ...['-c:a', 'libopus', '-b:a', DEFAULT_AUDIO_BITRATE],
  ],
}

/** Its times are in milliseconds; a picture that came later than in the film would be missing in a frame. */
const NEVER_LATER = 'settb=AVTB,setpts=1000*floor(PTS/1000)'

/** Looks at a film, and says how a small copy of it is made. */
export const planFilmCopy = Effect.fnUntraced(function* (path: string) {
  const runner = yield* FfmpegRunner
  const source = yield* runner.look(path).pipe(having('video'))
  const { width, height } = sizeWithin(LONGEST_EDGE, shownSize(mainTracks(source).video))
  const fill = yield* fillFrame(path, source, width, height)
  const clearArgs = yield* clearCopyArgs(path, source, fill)
  const args = clearArgs ?? copyArgs(path, source, fill, SOLID)
  const { duration_secs } = parseProbeResult(path, source)
  return {
    name: (clearArgs ? CLEAR : SOLID).name,
    recipe: args,
    bytes: duration_secs * USUAL_BYTES_PER_SEC,
    make(file: string, taskId: string, tell: (percent: number) => void) {
      const encode = (fastDecoder: string[]) =>
        runner.run(taskId, [...fastDecoder, ...args, file], duration_secs * 1e6, ({ percent }) =>
          tell(percent),
        )
      return clearArgs ? encode([]) : withFastDecoder(encode)
    },
    check: (file: string) => finishedTracks(file, { pictureSecs: null }, 0),
  }
})

/** Null for a film without transparency. Neither can every FFmpeg write it. */
const clearCopyArgs = Effect.fnUntraced(function* (
  path: string,
  source: ProbeOutput,
  fill: string,
) {
  const { mayBeClear, decoder } = yield* transparencyOf(path, mainTracks(source).video)
  if (!mayBeClear) return null
  const runner = yield* FfmpegRunner
  const args = [...decoder, ...copyArgs(path, source, `${mixSeen(fill)},${NEVER_LATER}`, CLEAR)]
  return yield* runner.runSimple([...args, '-t', '0.01', '-f', 'null', '-']).pipe(
    Effect.as(args),
    Effect.catch(() => Effect.succeed(null)),
  )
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
function copyArgs(path: string, source: ProbeOutput, filters: string, stored: StoredAs) {
  const { video, audio } = mainTracks(source)
  return [
    ...fromStart(path, source),
    ...['-map', `0:${video?.index}`, '-vf', filters],
    ...stored.pictures,
    ...(audio ? ['-map', `0:${audio.index}`, ...stored.sound] : []),
  ]
}
