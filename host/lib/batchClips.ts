import { randomUUID } from 'node:crypto'
import { mkdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { Cache, Effect } from 'effect'
import { FfmpegRunner } from '../services/FfmpegRunner'
import { FfmpegError } from './errors'
import { tryIo } from './failures'
import { buildInOrderArgs } from './normalizeArgs'
import { isInOrder, readTracks, type Tracks } from './tracks'

export type BatchClips = Effect.Success<ReturnType<typeof openClips>>

/** The clips and voice-overs of a batch. Each is looked at once, however many videos it plays in. */
export const openClips = (projectDir: string, cancelled: AbortSignal) =>
  Effect.gen(function* () {
    const runner = yield* FfmpegRunner
    const folder = join(projectDir, '.tmp', `clips_${randomUUID()}`)

    const tracks = yield* Cache.make({
      capacity: Number.POSITIVE_INFINITY,
      lookup: (path: string) =>
        tryIo(() => readTracks(path)).pipe(Effect.orElseSucceed(() => null)),
    })

    /**
     * A clip that was taken over as it was may store its pictures in another order than it shows
     * them. Joined or left in the middle, it loses some and shows others twice. Such a clip is
     * encoded once more, for all videos of the batch.
     */
    const inOrder = yield* Cache.make({
      capacity: Number.POSITIVE_INFINITY,
      lookup: Effect.fnUntraced(function* (path: string) {
        if (yield* tryIo(() => isInOrder(path)).pipe(Effect.orElseSucceed(() => true))) return path
        yield* tryIo(() => mkdir(folder, { recursive: true }))
        const output = join(folder, `${randomUUID()}.mp4`)
        yield* runner.runSimple([...buildInOrderArgs(path), output], cancelled)
        return output
      }),
    })

    const secsOf = (track: keyof Tracks) =>
      Effect.fnUntraced(function* (path: string) {
        const secs = (yield* Cache.get(tracks, path))?.[track]
        return secs || (yield* new FfmpegError({ message: `${path} could not be read` }))
      })

    return {
      pictureSecs: secsOf('pictureSecs'),
      soundSecs: secsOf('soundSecs'),
      /** The file that can be joined in the place of a clip. */
      joinable: (path: string) => Cache.get(inOrder, path),
      close: removeQuietly(folder),
    }
  })

export const removeQuietly = (path: string) =>
  Effect.promise(() => rm(path, { recursive: true, force: true }).catch(() => {}))
