import { stat } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { Deferred, Effect, Semaphore } from 'effect'
import type { ViewingCopy } from '../../../common/media'
import type { FfmpegError } from '../../lib/errors'
import { haveRoom } from '../../lib/haveRoom'
import { secondsArg } from '../../lib/media/filters'
import {
  mainTracks,
  type ProbeOutput,
  parseProbeResult,
  secsBeforeClock,
  shownSize,
} from '../../lib/media/probeResult'
import { having, WHOLE } from '../../lib/media/readThrough'
import { AAC, FROM_START } from '../../lib/media/sound'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { fillFrame } from '../../services/fillFrame'
import { finishedTracks } from '../../services/finishedTracks'
import { HardwareAccel, hwaccelDecodeArgs } from '../../services/HardwareAccel'
import { sizeWithin } from './sizeWithin'

/** In pixels: as much as the editors show. */
const LONGEST_EDGE = 1280

/** The picture at any time is had after few others, and the page finds many for its timelines. */
const PICTURES_PER_KEY_FRAME = 30

/** An hour takes a gigabyte. */
const USUAL_BYTES_PER_SEC = 300_000

/**
 * Lends the page small copies of films that it can't play. Each is known by the page's id for it, and
 * `tell` says how far it is, and then where.
 */
export function viewingCopies(appDataDir: string, tell: (copy: ViewingCopy) => void) {
  /** Many may be asked for at once, and those that are kept needn't wait for the others. */
  const prepareInTurn = Semaphore.makeUnsafe(1).withPermit
  const makeInTurn = Semaphore.makeUnsafe(1).withPermit
  const returned = new Map<string, Deferred.Deferred<void>>()

  /** Its folder has a link to the copy, which stays also when there are too many to keep them all. */
  const showCopy = (id: string, path: string) =>
    inScratchFolder(
      'viewing',
      Effect.fnUntraced(function* (folder) {
        const runner = yield* FfmpegRunner
        const clips = yield* EncodedClips
        const source = yield* runner.look(path).pipe(having('video'))
        const file = join(folder, 'copy.mp4')
        const args = yield* prepareInTurn(viewingCopyArgs(path, source))
        const { duration_secs } = parseProbeResult(path, source)
        const encode = withFastDecoder((decoder) =>
          runner.run(id, [...decoder, ...args, file], duration_secs * 1e6, ({ percent }) =>
            tell({ id, percent }),
          ),
        )
        const make = Effect.andThen(haveRoom(folder, duration_secs * USUAL_BYTES_PER_SEC), encode)
        const recipe = Effect.map(
          tryIo(() => stat(path)),
          ({ size, mtimeMs }) => [size, mtimeMs, args],
        )
        const check = () => finishedTracks(file, { pictureSecs: null }, 0)
        yield* clips.makeOnce(recipe, WHOLE.end, file, makeInTurn(make), check)
        tell({ id, percent: 100, file })
        yield* clips.trim
        return yield* Effect.never
      }),
      appDataDir,
    )

  return {
    /** Goes on until the page returns the copy, whether or not that is made by then. */
    lend: (id: string, path: string) => {
      const end = Deferred.makeUnsafe<void>()
      returned.set(id, end)
      return Effect.raceFirst(Deferred.await(end), showCopy(id, path)).pipe(
        Effect.ensuring(Effect.sync(() => returned.delete(id))),
      )
    },
    takeBack(id: string) {
      const end = returned.get(id)
      if (end) Deferred.doneUnsafe(end, Effect.void)
    },
  }
}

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
const viewingCopyArgs = Effect.fnUntraced(function* (path: string, source: ProbeOutput) {
  const { video, audio } = mainTracks(source)
  const { width, height } = sizeWithin(LONGEST_EDGE, shownSize(video))
  const fill = yield* fillFrame(path, source, width, height)
  const start = secondsArg(-secsBeforeClock(source.format))
  return [
    ...['-itsoffset', start, '-i', resolve(path), '-map', `0:${video?.index}`, '-vf', fill],
    // Else times are rounded to the usual rate, which phones don't keep.
    ...['-fps_mode', 'passthrough', '-enc_time_base', '1:90000'],
    ...['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '26', '-g', `${PICTURES_PER_KEY_FRAME}`],
    // With B-frames, the browser stops at the next picture in one of 25 places of a phone's film.
    ...['-bf', '0'],
    ...(audio ? ['-map', `0:${audio.index}`, '-af', FROM_START, ...AAC] : []),
  ]
})
