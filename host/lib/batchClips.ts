import { randomUUID } from 'node:crypto'
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { Cache, Effect } from 'effect'
import { FfmpegRunner } from '../services/FfmpegRunner'
import { HardwareAccel } from '../services/HardwareAccel'
import { FfmpegError } from './errors'
import { tryIo } from './failures'
import { buildJoinableArgs } from './normalizeArgs'
import { isJoinable, type Tracks, tracksOf } from './tracks'
import { removeQuietly } from './wholeFile'

export type BatchClips = Effect.Success<ReturnType<typeof openClips>>

/** The clips and voice-overs of a batch. Each is looked at once, however many videos it plays in. */
export const openClips = (projectDir: string) =>
  Effect.gen(function* () {
    const runner = yield* FfmpegRunner
    const hardware = yield* HardwareAccel
    const encoder = yield* Effect.cached(hardware.detectHwEncoder)
    const folder = join(projectDir, '.tmp', `clips_${randomUUID()}`)

    const tracks = yield* Cache.make({ capacity: Number.POSITIVE_INFINITY, lookup: tracksOf })

    /**
     * A clip that was taken over as it was may have another header than the others, or store its
     * pictures in another order than it shows them. Joined like that, some players show a garbled
     * picture from there on. So it is encoded once more, for all videos of the batch.
     */
    const joinable = yield* Cache.make({
      capacity: Number.POSITIVE_INFINITY,
      lookup: Effect.fnUntraced(function* (path: string) {
        if (yield* tryIo(() => isJoinable(path))) return path
        yield* tryIo(() => mkdir(folder, { recursive: true }))
        const output = join(folder, `${randomUUID()}.mp4`)
        yield* runner.runSimple([...buildJoinableArgs(path, yield* encoder), output])
        return output
      }),
    })

    const secsOf = (track: keyof Tracks) =>
      Effect.fnUntraced(function* (path: string) {
        const secs = (yield* Cache.get(tracks, path))[track]
        return secs || (yield* new FfmpegError({ message: `${path} could not be read` }))
      })

    return {
      pictureSecs: secsOf('pictureSecs'),
      soundSecs: secsOf('soundSecs'),
      /** The file that can be joined in the place of a clip. */
      joinable: (path: string) => Cache.get(joinable, path),
      close: removeQuietly(folder),
    }
  })
