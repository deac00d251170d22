import { Effect } from 'effect'
import { FfmpegError } from '../lib/errors'
import { seconds, type Tracks, tracksOf } from '../lib/media/tracks'
import { FfmpegRunner } from './FfmpegRunner'

/** The tracks that a file is to have; null for one of unknown length. */
export type Planned = Partial<Tracks>

/** Pauses in a sound are left out, so that its length isn't known before. */
export const SOME_SOUND: Planned = { soundSecs: null }

/**
 * What FFmpeg has written, once it is known to be what was planned: FFmpeg also ends with success
 * when a source breaks off in the middle, or when joined clips don't fit together.
 */
export const finishedTracks = Effect.fnUntraced(function* (
  path: string,
  planned: Planned,
  toleranceSecs: number,
) {
  const runner = yield* FfmpegRunner
  const tracks: Tracks = yield* tracksOf(path).pipe(
    // Slower, but it reads every format.
    Effect.catch(() => Effect.map(runner.inspect(path), ({ read }) => read)),
    Effect.mapError(
      () => new FfmpegError({ message: 'FFmpeg wrote no usable file; the disk may be full' }),
    ),
  )
  for (const track of ['pictureSecs', 'soundSecs'] as const) {
    const wanted = planned[track]
    if (wanted === undefined) continue
    const name = track === 'pictureSecs' ? 'picture' : 'sound'
    const got = tracks[track]
    if (!got) return yield* new FfmpegError({ message: `The file has no ${name}` })
    if (wanted !== null && Math.abs(got - wanted) > toleranceSecs) {
      const lengths = `${seconds(got)} instead of ${seconds(wanted)}`
      const message = `The ${name} lasts ${lengths}; a source file is damaged or doesn't fit the others`
      return yield* new FfmpegError({ message })
    }
  }
  return tracks
})
