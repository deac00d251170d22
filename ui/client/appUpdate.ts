import { useQuery } from '@tanstack/react-query'
import { createContext, useContext } from 'react'
import type { HostEvents } from '../../common/events'
import { invokeAppGetVersion } from './ipcClient'
import { logWarn } from './logging'

/** A build may leave updates to whoever hands it out. */
export const isAutoUpdateEnabled = import.meta.env.VITE_AUTO_UPDATE !== 'false'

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
  /** How far the download is; null until the host tells. */
  download: HostEvents['updater:download_progress'] | null
  /** Without it nothing looks for updates. */
  isAutoUpdateEnabled: boolean
  /** This copy was not made from a release, and can install none. */
  isUnofficial: boolean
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
  download: null,
  isAutoUpdateEnabled,
  isUnofficial: false,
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
