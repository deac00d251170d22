import { join } from 'node:path'
import { Context, Effect, Layer } from 'effect'
import type { HostFailures } from '../../../common/errors'
import { findModel, MODELS, type ModelFolders } from '../../lib/assets/assetsPath'
import { builtProgram } from '../../lib/builtProgram'
import { OnnxError } from '../../lib/errors'
import { makeJobProcess } from '../../lib/programs/jobProcess'

/** What its process can do. The functions are in `autoshot.ts`; data is copied there and back. */
export type AutoShotJobs = {
  scoreFrames: (argument: { modelPath: string; frames: Uint8Array }) => Promise<number[]>
}

const makeAutoShotSession = Effect.fnUntraced(function* (folders: ModelFolders) {
  const { subdir, files } = MODELS.autoshot
  const jobs = yield* makeJobProcess<AutoShotJobs>(builtProgram('models'))
  return {
    /**
     * Tells of each frame how likely a new shot begins with it, but for those at either end, which
     * only show what is around the others. Without frames it opens the model.
     */
    scoreFrames: Effect.fnUntraced(function* (frames: Uint8Array) {
      const folder = findModel(folders, MODELS.autoshot)
      if (folder === null) {
        const message = `AutoShot model not found in ${join(folders.assetsDir, subdir)}, bundled resources, or dev fallback`
        return yield* new OnnxError({ message })
      }
      const modelPath = join(folder, ...files)
      return yield* jobs.run('scoreFrames', { modelPath, frames }).pipe(
        Effect.mapError((cause: Error & { reason?: HostFailures['OnnxError'] }) => {
          const { reason } = cause
          return new OnnxError({ message: 'AutoShot inference failed', cause, reason })
        }),
      )
    }),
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
