import { useEffect } from 'react'
import { AppMachineContext } from '../app/appMachine'
import { remember } from '../kit/remember'
import { autoBackupFiles, setDriveLastError } from './autoBackup'
import {
  clearUploads,
  getDriveUploadQueue,
  isActive,
  subscribeDriveUploadQueue,
} from './uploadQueue'

/** Goes on with the backups that the end of the application, or signing out, has cut off. */
export function UnfinishedBackups() {
  const userId = AppMachineContext.useSelector(({ context }) => context.user?.id)
  useEffect(() => (userId === undefined ? undefined : keepBackups(userId)), [userId])
  return null
}

/** Until the returned function is called, the queue is this user's. */
export function keepBackups(userId: string): () => void {
  const key = `quorvane:drive-unfinished:${userId}`
  const cutOff: string[] = JSON.parse(localStorage.getItem(key) ?? '[]')
  const unsubscribe = subscribeDriveUploadQueue(() => {
    const unfinished = getDriveUploadQueue().filter(isActive)
    remember(key, JSON.stringify(unfinished.map(({ path }) => path)))
  })
  autoBackupFiles(cutOff)
  return () => {
    unsubscribe()
    clearUploads()
    setDriveLastError(null)
  }
}
