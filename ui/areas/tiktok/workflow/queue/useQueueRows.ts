import { useWorkflowResetMark } from '../../../../kit/canvas/useWorkflowResetMark'
import { useOpenProject } from '../../../../project/activeProject'
import { useTikTokWork } from '../../work/tiktokWork'
import { isOver } from './queueRows'

/** All posts, but for those that had ended when the workflow was last started over. */
export function useQueueRows() {
  const { rows } = useTikTokWork()
  const { resetAt, markReset } = useWorkflowResetMark(useOpenProject().id, 'tiktok-workflow')
  return { rows: rows.filter((row) => !isOver(row, resetAt)), markReset }
}
