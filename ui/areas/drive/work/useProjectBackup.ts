import { useQuery } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { invokeGetProjectDir } from '../../../client/ipcClient'
import type { OutputFolder } from '../../../project/area'
import { listWorkflowVideos, useOutputFolders } from '../../../project/outputs/workflowOutputs'
import { driveItemsQueryKey, driveStatusQuery, useDriveAutoBackup } from '../driveHooks'
import { listDriveItems } from './driveClient'
import { isActive, uploadQueue } from './uploadQueue'

/**
 * How many of the project's videos are not in the Drive, as counted while nothing is on its way there;
 * null while new ones don't go there by themselves.
 */
export function useProjectBackup(projectId: string): number | null {
  const [autoBackup] = useDriveAutoBackup()
  const folders = useOutputFolders().filter(({ isOnline }) => !isOnline)
  const isBackingUp = useAtom(uploadQueue, (queue) => queue.some(isActive))
  const { data: drive } = useQuery({ ...driveStatusQuery, enabled: autoBackup })
  const isOn = autoBackup && drive?.connected === true && !drive.needsReconnect
  const { data: onlyHere = null } = useQuery({
    queryKey: [...driveItemsQueryKey, projectId],
    queryFn: () => countOnlyHere(projectId, folders),
    staleTime: 0,
    enabled: isOn && !isBackingUp,
  })
  return isOn ? onlyHere : null
}

async function countOnlyHere(projectId: string, folders: OutputFolder[]) {
  const projectDir = await invokeGetProjectDir(projectId)
  const videos = await listWorkflowVideos(projectDir, folders)
  const items = await listDriveItems()
  const uploaded = items.filter(({ status }) => status === 'uploaded')
  const keys = new Set(uploaded.map((item) => `${item.size_bytes} ${item.file_name}`))
  return videos.filter(({ size, name }) => !keys.has(`${size} ${name}`)).length
}
