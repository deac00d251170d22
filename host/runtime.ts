import { Layer, ManagedRuntime } from 'effect'
import { ProjectManager } from './commands/projects/ProjectManager'
import { AutoShotSession } from './commands/scenes/AutoShotSession'
import { StorageManager } from './commands/videos/StorageManager'
import { EncodedClips } from './services/EncodedClips'
import { FfmpegRunner } from './services/FfmpegRunner'
import { FfmpegSidecar } from './services/FfmpegSidecar'
import { HardwareAccel } from './services/HardwareAccel'
import { ProjectRegistry } from './services/ProjectRegistry'
import { SttSession } from './services/SttSession'
import { TaskState } from './services/TaskState'
import { WorkerThread } from './services/WorkerThread'

export interface Folders {
  /** What ships with the application. */
  resourcesDir: string
  /** The per-user data folder. */
  appDataDir: string
  /** The user's downloads folder. */
  downloadDir: string
  /** Programs and models that the application downloads. */
  assetsDir: string
}

/**
 * Builds the host's services, one shared instance of each. `runPromise` rejects with the typed
 * failure itself.
 */
export const makeRuntime = ({ appDataDir, resourcesDir, assetsDir }: Folders) =>
  ManagedRuntime.make(
    Layer.mergeAll(
      FfmpegRunner.layer,
      HardwareAccel.layer,
      ProjectManager.layer,
      StorageManager.layer(appDataDir),
    ).pipe(
      Layer.provideMerge(
        Layer.mergeAll(
          FfmpegSidecar.layer({ resourcesDir, assetsDir }),
          ProjectRegistry.layer(appDataDir),
          EncodedClips.layer(appDataDir),
          SttSession.layer({ resourcesDir, assetsDir }),
          WorkerThread.layer,
          AutoShotSession.layer({ resourcesDir, assetsDir }),
        ),
      ),
      Layer.provideMerge(TaskState.layer),
    ),
  )

export type DesktopRuntime = ReturnType<typeof makeRuntime>
