import { queryOptions, useQueryClient } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { useEffect } from 'react'
import { autoBackup, setDriveAutoBackup } from './autoBackup'
import { getDriveStatus } from './driveClient'
import {
  type DriveUploadRow,
  type DriveUploadSummary,
  getDriveUploadQueue,
  isActive,
  subscribeDriveUploadQueue,
  summarizeDriveUploads,
  uploadQueue,
} from './uploadQueue'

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

const ORDER = { uploading: 0, pending: 1, failed: 2, done: 3 }

/**
 * The unfinished uploads, and the sums of all. Each one that ends changes the history, and a failed one
 * may be the first to show that the access to the Drive has expired.
 */
export function useDriveUploadQueue(): { rows: DriveUploadRow[]; summary: DriveUploadSummary } {
  const queryClient = useQueryClient()
  const queue = useAtom(uploadQueue)

  useEffect(() => {
    const countEnded = () => getDriveUploadQueue().filter((row) => !isActive(row)).length
    let ended = countEnded()
    return subscribeDriveUploadQueue(() => {
      const before = ended
      ended = countEnded()
      if (ended > before) queryClient.invalidateQueries({ queryKey: driveQueryKey })
    })
  }, [queryClient])

  const unfinished = queue.filter((row) => row.state !== 'done')
  return {
    rows: unfinished.sort((one, other) => ORDER[one.state] - ORDER[other.state]),
    summary: summarizeDriveUploads(queue),
  }
}

/** Whether files are backed up by themselves, and the switch for it. */
export const useDriveAutoBackup = (): [enabled: boolean, setEnabled: typeof setDriveAutoBackup] => [
  useAtom(autoBackup),
  setDriveAutoBackup,
]
