import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { useEffect } from 'react'
import { hasOwnService } from '../../client/ipcClient'
import { autoBackup, setDriveAutoBackup } from './work/autoBackup'
import { getDriveStatus } from './work/driveClient'
import {
  type DriveUploadRow,
  type DriveUploadSummary,
  getDriveUploadQueue,
  isActive,
  subscribeDriveUploadQueue,
  summarizeDriveUploads,
  uploadQueue,
} from './work/uploadQueue'

/** All that the service tells of the Drive. */
const driveQueryKey = ['drive']
export const driveStatusQueryKey = [...driveQueryKey, 'status']
/** Of the files that the service has recorded. */
export const driveItemsQueryKey = [...driveQueryKey, 'items']

export const driveStatusQuery = queryOptions({
  queryKey: driveStatusQueryKey,
  queryFn: getDriveStatus,
  staleTime: 30_000,
})

export type DriveTrial = { context?: 'trial' }

/**
 * Goes with the texts about backups. While something stands in for Google Drive, they take the form that
 * says so. A service on this computer has nothing else to offer, also before it has answered.
 */
export function useDriveTrial(): DriveTrial {
  const { data: drive } = useQuery(driveStatusQuery)
  const isTrial = drive ? drive.standIn : hasOwnService()
  return isTrial ? { context: 'trial' } : {}
}

const ORDER = { uploading: 0, pending: 1, failed: 2, done: 3 }

/**
 * Each upload that ends changes what the service tells of the Drive, and a failed one may be the first to
 * show that the access to it has expired.
 */
export function useFreshDrive(): void {
  const queryClient = useQueryClient()
  useEffect(() => {
    const countEnded = () => getDriveUploadQueue().filter((row) => !isActive(row)).length
    let ended = countEnded()
    return subscribeDriveUploadQueue(() => {
      const before = ended
      ended = countEnded()
      if (ended > before) queryClient.invalidateQueries({ queryKey: driveQueryKey })
    })
  }, [queryClient])
}

/** The unfinished uploads, and the sums of all. */
export function useDriveUploadQueue(): { rows: DriveUploadRow[]; summary: DriveUploadSummary } {
  const queue = useAtom(uploadQueue)
  const unfinished = queue.filter((row) => row.state !== 'done')
  return {
    rows: unfinished.sort((one, other) => ORDER[one.state] - ORDER[other.state]),
    summary: summarizeDriveUploads(queue),
  }
}

/** Whether files are backed up by themselves, and the switch for it. */
export const useDriveAutoBackup = (): [enabled: boolean, setEnabled: typeof setDriveAutoBackup] => [
  useAtom(autoBackup()) === 'true',
  setDriveAutoBackup,
]
