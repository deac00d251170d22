import { createContext, useContext } from 'react'
import { logWarn } from './client/logging'

export interface AppUpdateState {
  status: 'idle' | 'checking' | 'available' | 'up-to-date' | 'error'
  /** The running application's; null until the host has answered. */
  currentVersion: string | null
  /** Of the update that was last offered, as are the notes. */
  latestVersion: string | null
  latestNotes: string | null
  /** The update dialog is shown. */
  open: boolean
  /** The download and installation run. */
  isInstalling: boolean
  /** Off in builds that never look for updates. */
  isAutoUpdateEnabled: boolean
  triggerCheck(): void
  /** "Later". */
  handleCancel(): void
  handleInstall(): void
  /** Shows the dialog again. */
  handleReopen(): void
}

const ignored = (operation: string) => () =>
  logWarn(`UpdateProvider missing - ${operation} ignored`)

export const AppUpdateContext = createContext<AppUpdateState>({
  status: 'idle',
  currentVersion: null,
  latestVersion: null,
  latestNotes: null,
  open: false,
  isInstalling: false,
  isAutoUpdateEnabled: import.meta.env.VITE_AUTO_UPDATE !== 'false',
  triggerCheck: ignored('triggerCheck'),
  handleCancel: ignored('handleCancel'),
  handleInstall: ignored('handleInstall'),
  handleReopen: ignored('handleReopen'),
})

export const useAppUpdate = (): AppUpdateState => useContext(AppUpdateContext)
