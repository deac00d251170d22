import { randomUUID } from 'node:crypto'
import { copyFile, rename, rm } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { Effect } from 'effect'
import { FfmpegError, type IoError } from '../errors'
import { tryIo } from '../tryIo'
import { seconds, type Tracks, tracksOf } from './tracks'

/**
 * Lets `write` make a file under another name, in `folder`. It takes its final name only when all
 * went well; otherwise nothing is left behind, and a file that stood there stays.
 */
export function writeWhole<A, E, R>(
  outputPath: string,
  write: (partialPath: string) => Effect.Effect<A, E, R>,
  folder = dirname(outputPath),
): Effect.Effect<A, E | IoError, R> {
  // FFmpeg chooses the format by the extension.
  const partial = join(folder, `.${randomUUID()}${extname(outputPath)}`)
  return write(partial).pipe(
    Effect.tap(() => tryIo(() => move(partial, outputPath))),
    Effect.ensuring(removeQuietly(partial)),
  )
}

export const removeQuietly = (path: string) =>
  Effect.promise(() => rm(path, { recursive: true, force: true }).catch(() => {}))

async function move(from: string, to: string) {
  try {
    await rename(from, to)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error
    const near = join(dirname(to), basename(from)) // the folder is a link to another disk
    await copyFile(from, near)
      .then(() => rename(near, to))
      .finally(() => rm(near, { force: true }))
  }
}

/** The tracks that a file is to have; null for one of unknown length. */
export type Planned = Partial<Tracks>

/** Pauses in a sound are left out, so that its length isn't known before. */
export const SOME_SOUND: Planned = { soundSecs: null }

/**
 * What FFmpeg has written, once it is known to be what was planned: FFmpeg also ends with success
 * when a source breaks off in the middle, or when joined clips don't fit together.
 */
export const finishedTracks = (path: string, planned: Planned, toleranceSecs: number) =>
  checkTracks(tracksOf(path), planned, toleranceSecs)

export const checkTracks = Effect.fnUntraced(function* (
  reading: Effect.Effect<Tracks, unknown>,
  planned: Planned,
  toleranceSecs: number,
) {
  const tracks = yield* reading.pipe(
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
