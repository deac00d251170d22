import { useQuery } from '@tanstack/react-query'
import { createContext, useContext } from 'react'
import { invokeAppGetVersion } from './client/ipcClient'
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
  /** Off where nothing looks for updates. */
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

export const AppUpdateContext = createContext<Omit<AppUpdateState, 'currentVersion'>>({
  status: 'idle',
  latestVersion: null,
  latestNotes: null,
  open: false,
  isInstalling: false,
  isAutoUpdateEnabled: false,
  triggerCheck: ignored('triggerCheck'),
  handleCancel: ignored('handleCancel'),
  handleInstall: ignored('handleInstall'),
  handleReopen: ignored('handleReopen'),
})

export function useAppUpdate(): AppUpdateState {
  const { data = null } = useQuery({
    queryKey: ['app-version'],
    queryFn: invokeAppGetVersion,
    staleTime: Number.POSITIVE_INFINITY,
  })
  return { ...useContext(AppUpdateContext), currentVersion: data }
}
