import { useEffect } from 'react'
import { remember } from '../../kit/remember'
import { useSignedIn } from '../../online/signedIn'
import { autoBackupFiles, setDriveLastError, subscribeDriveAutoBackup } from './autoBackup'
import { clearUploads, getDriveUploadQueue, isDone, subscribeDriveUploadQueue } from './uploadQueue'

/** Goes on with the backups that were cut off or have failed. */
export function UnfinishedBackups() {
  const userId = useSignedIn().user?.id
  useEffect(() => (userId === undefined ? undefined : keepBackups(userId)), [userId])
  return null
}

/** Until the returned function is called, the queue is this user's. */
export function keepBackups(userId: string): () => void {
  const key = `quorvane:drive-unfinished:${userId}`
  const goOn = () => autoBackupFiles(JSON.parse(localStorage.getItem(key) ?? '[]'))
  const unsubscribe = subscribeDriveUploadQueue(() => {
    const unfinished = getDriveUploadQueue().filter((row) => !isDone(row))
    remember(key, JSON.stringify(unfinished.map(({ path }) => path)))
  })
  const unsubscribeSwitch = subscribeDriveAutoBackup(goOn) // connecting a Drive switches it on
  addEventListener('online', goOn)
  goOn()
  return () => {
    removeEventListener('online', goOn)
    unsubscribe()
    unsubscribeSwitch()
    clearUploads()
    setDriveLastError(null)
  }
}
