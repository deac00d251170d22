import { useEffect } from 'react'
import { text } from '../../../../common/checks'
import { storedList } from '../../../kit/storedList'
import { useSignedIn } from '../../../online/signedIn'
import { hearSaved } from '../../../project/madeFiles'
import { useFreshDrive } from '../driveHooks'
import {
  autoBackupFiles,
  isDriveAutoBackupEnabled,
  isSwitchInherited,
  subscribeDriveAutoBackup,
  takeOverSwitch,
  UNFINISHED_LIST,
} from './autoBackup'
import { clearUploads, getDriveUploadQueue, isDone, subscribeDriveUploadQueue } from './uploadQueue'

/** The paths of each user's files that are not in their Drive yet. */
const unfinishedBackups = storedList(UNFINISHED_LIST, { entry: text })

/** Backs up what is made, and goes on with the backups that were cut off or have failed. */
export function DriveBackups() {
  const userId = useSignedIn().user?.id
  useFreshDrive()
  useEffect(() => (userId === undefined ? undefined : keepBackups(userId)), [userId])
  return null
}

/** Until the returned function is called, the queue is this user's. */
export function keepBackups(userId: string): () => void {
  const kept = unfinishedBackups.of(userId)
  const backUp = (paths: string[]) => {
    if (!isSwitchInherited()) return autoBackupFiles(paths)
    unfinishedBackups.write(userId, Array.from(new Set([...kept.get(), ...paths])))
    takeOverSwitch() // which has them go on, should it be on
  }
  const goOn = () => backUp(kept.get())
  const unsubscribe = subscribeDriveUploadQueue(() => {
    const rows = getDriveUploadQueue()
    const done = new Set(rows.filter(isDone).map(({ path }) => path))
    // Switched off, the queue lets go of what waits, which goes on once it is on again.
    const paths = isDriveAutoBackupEnabled() ? rows.map(({ path }) => path) : kept.get()
    unfinishedBackups.write(
      userId,
      paths.filter((path) => !done.has(path)),
    )
  })
  const unsubscribeSwitch = subscribeDriveAutoBackup(goOn) // connecting a Drive switches it on
  addEventListener('online', goOn)
  const stopHearing = hearSaved(backUp)
  goOn()
  return () => {
    removeEventListener('online', goOn)
    stopHearing()
    unsubscribe()
    unsubscribeSwitch()
    clearUploads()
  }
}
