import { join } from 'node:path'
import { Context, Effect, Layer } from 'effect'
import { MODELS, type ModelFolders } from '../../lib/assets/assetsPath'
import { openModel } from '../../lib/assets/openModel'
import { builtProgram } from '../../lib/builtProgram'
import { onnxError } from '../../lib/errors'
import { makeJobProcess } from '../../lib/programs/jobProcess'

/** What its process can do. The functions are in `autoshot.ts`; data is copied there and back. */
export type AutoShotJobs = {
  scoreFrames: (argument: { modelPath: string; frames: Uint8Array }) => Promise<number[]>
}

const makeAutoShotSession = Effect.fnUntraced(function* (folders: ModelFolders) {
  const jobs = yield* makeJobProcess<AutoShotJobs>(builtProgram('models'))
  const open = openModel(folders, MODELS.autoshot, 'AutoShot model', (folder) => {
    const modelPath = join(folder, ...MODELS.autoshot.files)
    return Effect.as(jobs.run('scoreFrames', { modelPath, frames: new Uint8Array() }), modelPath)
  })
  return {
    /**
     * Tells of each frame how likely a new shot begins with it, but for those at either end, which
     * only show what is around the others. Without frames it opens the model.
     */
    scoreFrames: (frames: Uint8Array) =>
      open.pipe(
        Effect.andThen((modelPath) => jobs.run('scoreFrames', { modelPath, frames })),
        Effect.mapError(onnxError('AutoShot inference failed')),
      ),
  }
})

/** The model that finds the cuts of a video; it runs in a process of its own. */
export class AutoShotSession extends Context.Service<
  AutoShotSession,
  Effect.Success<ReturnType<typeof makeAutoShotSession>>
>()('desktop/AutoShotSession') {
  static layer = (folders: ModelFolders) =>
    Layer.effect(AutoShotSession, makeAutoShotSession(folders))
}
