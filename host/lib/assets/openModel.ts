import { basename, join } from 'node:path'
import { Effect, Semaphore } from 'effect'
import { OnnxError } from '../errors'
import { log } from '../log'
import { modelFiles } from './assetManifest'
import { differenceOf, installAll } from './assets'
import { findModel, type Model, type ModelFolders } from './assetsPath'

/**
 * Gives the folder of a model to `load`, and fetches a damaged one anew. Make it once for each model: it
 * then runs one time after the other, so that nothing is fetched twice.
 */
export function openModel<A>(
  folders: ModelFolders,
  model: Model,
  name: string,
  load: (folder: string) => Effect.Effect<A, Error>,
) {
  const ownFolder = join(folders.assetsDir, model.subdir)

  const loadAnew = Effect.gen(function* () {
    log.warn(`[assets] ${name} is damaged`)
    yield* installAll(modelFiles(model), folders, () => {}).pipe(
      Effect.mapError((cause) => {
        const message = `${name} is damaged, and no sound one came: ${cause.message}`
        return new OnnxError({ message, cause, reason: 'model_damaged' })
      }),
    )
    return yield* load(ownFolder)
  })

  const open = Effect.gen(function* () {
    const folder = findModel(folders, model)
    if (folder === null) {
      const message = `${name} not found in ${ownFolder}, bundled resources, or dev fallback`
      return yield* new OnnxError({ message })
    }
    const compare = modelFiles(model).map((entry) =>
      differenceOf(join(folder, basename(entry.rel)), entry),
    )
    const differences = yield* Effect.promise(() => Promise.all(compare))
    // Most damage is in the numbers of a model, which then loads all the same and finds nonsense.
    if (differences.includes('content')) return yield* loadAnew
    // One of another length may be another model, which somebody has put there.
    const mayBeCut = differences.includes('length')
    return yield* Effect.catchIf(
      load(folder),
      () => mayBeCut,
      () => loadAnew,
    )
  })
  return Semaphore.makeUnsafe(1).withPermit(open)
}
