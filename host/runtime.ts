import { Layer, ManagedRuntime } from 'effect'
import { ProjectManager } from './services/ProjectManager'
import { StorageManager } from './services/StorageManager'
import { TaskState } from './services/TaskState'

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
export const makeRuntime = ({ appDataDir }: Folders) =>
  ManagedRuntime.make(
    Layer.mergeAll(
      TaskState.layer,
      ProjectManager.layer(appDataDir),
      StorageManager.layer(appDataDir),
    ),
  )

export type DesktopRuntime = ReturnType<typeof makeRuntime>
