import { useQuery } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { isWithin, type ProjectFile, VOICES_DIR } from '../../../../common/projects'
import {
  invokeGetProjectDir,
  invokeListProjectFiles,
  joinHostPath,
} from '../../../client/ipcClient'
import type { OutputFolder } from '../../../project/area'
import { listWorkflowVideos, useOutputFolders } from '../../../project/outputs/workflowOutputs'
import { driveItemsQueryKey, driveStatusQuery, useDriveAutoBackup } from '../driveHooks'
import { listDriveItems } from './driveClient'
import { getDriveUploadQueue, isActive, uploadQueue } from './uploadQueue'

/**
 * The project's videos and voices that are not in the Drive, as listed while nothing is on its way there; null while
 * new ones don't go there by themselves. Another user may have made them, so nobody but the user has them sent.
 */
export function useProjectBackup(projectId: string): ProjectFile[] | null {
  const [autoBackup] = useDriveAutoBackup()
  const folders = useOutputFolders().filter(({ isOnline }) => !isOnline)
  const isBackingUp = useAtom(uploadQueue, (queue) => queue.some(isActive))
  const { data: drive } = useQuery({ ...driveStatusQuery, enabled: autoBackup })
  const isOn = autoBackup && drive?.connected === true && !drive.needsReconnect
  const { data: onlyHere = null } = useQuery({
    queryKey: [...driveItemsQueryKey, projectId],
    queryFn: () => listOnlyHere(projectId, folders),
    staleTime: 0,
    enabled: isOn && !isBackingUp,
  })
  return isOn ? onlyHere : null
}

async function listOnlyHere(projectId: string, folders: OutputFolder[]) {
  const projectDir = await invokeGetProjectDir(projectId)
  const files = [
    ...(await listWorkflowVideos(projectDir, folders)),
    ...(await listVoices(projectDir)),
  ]
  const items = await listDriveItems()
  const uploaded = items.filter(({ status }) => status === 'uploaded')
  const keys = new Set(uploaded.map((item) => `${item.size_bytes} ${item.file_name}`))
  // While a batch is made, its next video may have come since.
  const active = getDriveUploadQueue().filter(isActive)
  const onTheWay = new Set(active.map(({ path }) => path))
  return files.filter(({ path, size, name }) => !onTheWay.has(path) && !keys.has(`${size} ${name}`))
}

async function listVoices(projectDir: string) {
  const dir = joinHostPath(projectDir, VOICES_DIR)
  const { outputs } = await invokeListProjectFiles(projectDir, [dir])
  return outputs.filter(({ path }) => isWithin(dir, path))
}
