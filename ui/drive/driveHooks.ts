import { queryOptions, useQueryClient } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { useEffect } from 'react'
import { autoBackup, setDriveAutoBackup } from './autoBackup'
import { getDriveStatus } from './driveClient'
import {
  type DriveUploadRow,
  type DriveUploadSummary,
  getDriveUploadQueue,
  subscribeDriveUploadQueue,
  summarizeDriveUploads,
  uploadQueue,
} from './uploadQueue'

export const driveStatusQueryKey = ['drive', 'status']
/** Of the files that the service has recorded. */
export const driveItemsQueryKey = ['drive', 'items']

export const driveStatusQuery = queryOptions({
  queryKey: driveStatusQueryKey,
  queryFn: getDriveStatus,
  staleTime: 30_000,
})

const ORDER = { uploading: 0, pending: 1, failed: 2, done: 3 }

/** The unfinished uploads, and the sums of all; each finished one makes the history load again. */
export function useDriveUploadQueue(): { rows: DriveUploadRow[]; summary: DriveUploadSummary } {
  const queryClient = useQueryClient()
  const queue = useAtom(uploadQueue)

  useEffect(() => {
    const countDone = () => summarizeDriveUploads(getDriveUploadQueue()).done
    let done = countDone()
    return subscribeDriveUploadQueue(() => {
      const before = done
      done = countDone()
      if (done > before) queryClient.invalidateQueries({ queryKey: driveItemsQueryKey })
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
