import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Deferred, Effect, Semaphore } from 'effect'
import type { ViewingCopy } from '../../../common/media'
import type { FfmpegError, IoError } from '../../lib/errors'
import { haveRoom } from '../../lib/haveRoom'
import { headOf, isHeic, isTiff } from '../../lib/media/photoHead'
import { mainTracks } from '../../lib/media/probeResult'
import { WHOLE } from '../../lib/media/readThrough'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import type { HardwareAccel } from '../../services/HardwareAccel'
import type { WorkerThread } from '../../services/WorkerThread'
import { planFilmCopy } from './filmCopy'
import { planPhotoCopy } from './photoCopy'
import { planSoundCopy } from './soundCopy'

/** How a copy of a file is made, and looked at each time that it is lent. */
interface CopyPlan {
  name: string
  /** Of all but the file itself that makes a copy what it is. */
  recipe: unknown
  /** Needed on the disk meanwhile. */
  bytes: number
  make(
    file: string,
    taskId: string,
    tell: (percent: number) => void,
  ): Effect.Effect<void, FfmpegError | IoError, FfmpegRunner | HardwareAccel | WorkerThread>
  check(file: string): Effect.Effect<unknown, FfmpegError | IoError, FfmpegRunner>
  /** It leaves most of the computer to others. */
  isLight?: boolean
}

const planCopy = Effect.fnUntraced(function* (path: string) {
  const head = yield* headOf(path)
  if (isHeic(head) || isTiff(head)) return planPhotoCopy(path, head)
  const { video, audio } = mainTracks(yield* FfmpegRunner.use((runner) => runner.look(path)))
  return yield* audio && !video ? planSoundCopy(path) : planFilmCopy(path)
})

/** Of those that take little. The largest photos need half a gigabyte each meanwhile. */
const LIGHT_AT_ONCE = 2

/**
 * Lends the page copies of films, sounds and photos that it can't show. Each is known by the page's id for it, and
 * `tell` says how far it is, and then where.
 */
export function viewingCopies(appDataDir: string, tell: (copy: ViewingCopy) => void) {
  /** Many may be asked for at once, and those that are kept needn't wait for the others. */
  const prepareInTurn = Semaphore.makeUnsafe(1).withPermit
  const makeInTurn = Semaphore.makeUnsafe(1).withPermit
  const makeBeside = Semaphore.makeUnsafe(LIGHT_AT_ONCE).withPermit
  const returned = new Map<string, Deferred.Deferred<void>>()

  /** Its folder has a link to the copy, which stays also when there are too many to keep them all. */
  const showCopy = (id: string, path: string) =>
    inScratchFolder(
      'viewing',
      Effect.fnUntraced(function* (folder) {
        const clips = yield* EncodedClips
        const plan: CopyPlan = yield* prepareInTurn(planCopy(path))
        const file = join(folder, plan.name)
        const make = Effect.andThen(
          haveRoom(folder, plan.bytes),
          plan.make(file, id, (percent) => tell({ id, percent })),
        )
        const inTurn = plan.isLight ? makeBeside : makeInTurn
        const recipe = Effect.map(
          tryIo(() => stat(path)),
          // Not by its exact time, which it loses where it is copied into a project.
          ({ size, mtime }) => [size, mtime, plan.recipe],
        )
        yield* clips.makeOnce(recipe, WHOLE.end, file, inTurn(make), () => plan.check(file))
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
