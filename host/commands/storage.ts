/*
 * Passes the storage commands on to `StorageManager`, which is taken from the context when the
 * effect runs, so whoever runs one must provide it. Nothing is kept here between calls; apart from
 * `initStorage`, the folder is named each time.
 */
import type { MediaPools, WorkflowState } from '../../common/pools'
import { orFallback } from '../lib/failures'
import { StorageManager } from '../services/StorageManager'

export const initStorage = StorageManager.use((storage) => storage.initStorage)

export const savePools = (storageDir: string, pools: MediaPools) =>
  StorageManager.use((storage) => storage.savePools(storageDir, pools))

/**
 * A failure ends as null here, while `loadWorkflowState` hands its failure on to the caller.
 */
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
