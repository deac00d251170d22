import { join } from 'node:path'
import { Context, Effect, Layer } from 'effect'
import { MODELS, type ModelFolders } from '../../lib/assets/assetsPath'
import { openModel } from '../../lib/assets/openModel'
import { PUBLIC_MODEL_FILES } from '../../lib/assets/publicModelFiles'
import { findPublicModel, giveUpPublicModel } from '../../lib/assets/publicModels'
import { builtProgram } from '../../lib/builtProgram'
import { OnnxError, onnxError } from '../../lib/errors'
import { makeJobProcess } from '../../lib/programs/jobProcess'

/** The one that ships finds hard cuts alone; the published one finds soft changes too. */
export type CutModel = 'hardCuts' | 'softCuts'

/** What its process can do. The functions are in `autoshot.ts`; data is copied there and back. */
export type AutoShotJobs = {
  scoreFrames: (argument: {
    model: CutModel
    modelPath: string
    frames: Uint8Array
  }) => Promise<number[]>
}

export interface CutFinder {
  /**
   * Tells of each frame how likely it belongs to a cut, but for those at either end, which only show
   * what is around the others. Without frames it opens the model.
   */
  scoreFrames(frames: Uint8Array): Effect.Effect<number[], OnnxError>
}

const makeAutoShotSession = Effect.fnUntraced(function* (folders: ModelFolders) {
  const jobs = yield* makeJobProcess<AutoShotJobs>(builtProgram('models'))
  const score = (model: CutModel, modelPath: string, frames: Uint8Array) =>
    jobs.run('scoreFrames', { model, modelPath, frames })

  const open = openModel(folders, MODELS.autoshot, 'AutoShot model', (folder) => {
    const modelPath = join(folder, ...MODELS.autoshot.files)
    return Effect.as(score('hardCuts', modelPath, new Uint8Array()), modelPath)
  })
  const hardCuts: CutFinder = {
    scoreFrames: (frames) =>
      open.pipe(
        Effect.andThen((modelPath) => score('hardCuts', modelPath, frames)),
        Effect.mapError(onnxError('AutoShot inference failed')),
      ),
  }

  /** Fails where the user has not fetched the model, and where it has failed before. */
  const findSoftCuts = Effect.gen(function* () {
    const folder = yield* Effect.promise(() => findPublicModel(folders, 'softCuts'))
    if (folder === null)
      return yield* new OnnxError({ message: 'No model finds soft changes here' })
    const modelPath = join(folder, ...PUBLIC_MODEL_FILES.softCuts.files)
    const softCuts: CutFinder = {
      scoreFrames: (frames) =>
        score('softCuts', modelPath, frames).pipe(
          Effect.tapError((error) => Effect.sync(() => giveUpPublicModel(folder, error))),
          Effect.mapError(onnxError('The search for soft changes failed')),
        ),
    }
    return softCuts
  })
  return { hardCuts, findSoftCuts }
})

/** The models that find the cuts of a video; they run in a process of their own. */
export class AutoShotSession extends Context.Service<
  AutoShotSession,
  Effect.Success<ReturnType<typeof makeAutoShotSession>>
>()('desktop/AutoShotSession') {
  static layer = (folders: ModelFolders) =>
    Layer.effect(AutoShotSession, makeAutoShotSession(folders))
}
