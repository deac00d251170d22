import { Effect } from 'effect'
import type { SectionDurations } from '../../../common/media'
import type { MediaPools, WorkflowState } from '../../../common/pools'
import { orFallback } from '../../lib/failures'
import { inFolder } from '../../lib/whileAnswering'
import * as draftFiles from '../../services/draftFiles'
import { ProjectManager } from '../../services/ProjectManager'
import { StorageManager } from '../../services/StorageManager'
import { WorkerThread } from '../../services/WorkerThread'

const MOST_ESTIMATED = 1000

export const initStorage = StorageManager.use((storage) => storage.initStorage)

export const savePools = (storageDir: string, pools: MediaPools) =>
  StorageManager.use((storage) => storage.savePools(storageDir, pools))

export const loadPools = (storageDir: string) =>
  StorageManager.use((storage) => storage.loadPools(storageDir)).pipe(
    orFallback('load_pools', null),
  )

export const saveWorkflowState = (storageDir: string, state: WorkflowState) =>
  StorageManager.use((storage) => storage.saveWorkflowState(storageDir, state))

export const loadWorkflowState = (storageDir: string) =>
  StorageManager.use((storage) => storage.loadWorkflowState(storageDir))

export const clearWorkflowState = (storageDir: string) =>
  StorageManager.use((storage) => storage.clearWorkflowState(storageDir))

export const getNormalizedItems = (storageDir: string) =>
  StorageManager.use((storage) => storage.getNormalizedItems(storageDir))

export const loadDraft = (projectDir: string, name: string) =>
  inFolder(projectDir, () => draftFiles.loadDraft(projectDir, name)).pipe(
    orFallback('draft:load', null),
  )

export const saveDraft = (projectDir: string, name: string, text: string) =>
  ProjectManager.use(({ inProject }) =>
    inProject(projectDir, () => draftFiles.saveDraft(projectDir, name, text)),
  ).pipe(orFallback('draft:save', undefined))

/** How many distinct videos the pools allow, found by planning them. */
export const estimateMaxVideos = Effect.fnUntraced(function* (
  storageDir: string,
  tolerance: number,
  sectionDurations?: SectionDurations,
) {
  const storage = yield* StorageManager
  const clips = yield* storage.getEstimatableItems(storageDir)
  const { vOpen, vBody, vEnd, aOpen, aBody, aEnd } = clips
  if (vOpen.length === 0 || vBody.length === 0 || vEnd.length === 0) {
    return { max_audio: 0, max_video: 0, stop_reason: null }
  }
  const thread = yield* WorkerThread
  const { pair_count, stop_reason } = yield* thread.run('generateComboSpecs', [
    clips,
    MOST_ESTIMATED,
    tolerance,
    1,
    sectionDurations,
  ])
  const max_audio = aOpen.length * aBody.length * aEnd.length
  return { max_audio, max_video: pair_count, stop_reason }
})
