import type { WorkflowState } from '../../../common/pools'
import { invokeSaveWorkflowState } from '../../app/client/ipcClient'
import { inBackground } from '../../app/client/logging'
import { VIDEO_SPEC } from './videoSpec'

export const newWorkflowState = (): WorkflowState => ({
  id: crypto.randomUUID(),
  stage: 'idle',
  timestamp: Date.now(),
  tolerance: VIDEO_SPEC.DEFAULT_TOLERANCE,
  totalRequestedCount: 0,
  completedCount: 0,
})

/** Nobody waits for it; the workflow goes on with the state in memory. */
export const persistWorkflowState = (state: WorkflowState, storageDir: string): void =>
  inBackground(invokeSaveWorkflowState(storageDir, state))
