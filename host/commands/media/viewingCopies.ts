import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Deferred, Effect, Semaphore } from 'effect'
import type { ViewingCopy } from '../../../common/media'
import { haveRoom } from '../../lib/haveRoom'
import { mainTracks } from '../../lib/media/probeResult'
import { WHOLE } from '../../lib/media/readThrough'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { planFilmCopy } from './filmCopy'
import { planSoundCopy } from './soundCopy'

const planCopy = Effect.fnUntraced(function* (path: string) {
  const { video, audio } = mainTracks(yield* FfmpegRunner.use((runner) => runner.look(path)))
  return yield* audio && !video ? planSoundCopy(path) : planFilmCopy(path)
})

/**
 * Lends the page copies of films and sounds that it can't play. Each is known by the page's id for it, and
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
        const clips = yield* EncodedClips
        const plan = yield* prepareInTurn(planCopy(path))
        const file = join(folder, plan.name)
        const make = Effect.andThen(
          haveRoom(folder, plan.bytes),
          plan.make(file, id, (percent) => tell({ id, percent })),
        )
        const recipe = Effect.map(
          tryIo(() => stat(path)),
          ({ size, mtimeMs }) => [size, mtimeMs, plan.recipe],
        )
        yield* clips.makeOnce(recipe, WHOLE.end, file, makeInTurn(make), () => plan.check(file))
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
