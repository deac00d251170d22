import { TITLE_CARD_DIR } from '../../../common/projects'
import { joinHostPath } from '../../client/ipcClient'
import { useWorkflowResetMark } from '../../kit/canvas/useWorkflowResetMark'
import { useOutputsSince } from '../../project/outputs/workflowOutputs'

/** The videos with titles that were made since the workflow was last started over, newest first. */
export function useTitleCardOutputs(projectDir: string, isRendering: boolean) {
  const folder = joinHostPath(projectDir, TITLE_CARD_DIR)
  const { resetAt, markReset } = useWorkflowResetMark(folder, 'title-workflow')
  return { outputs: useOutputsSince(projectDir, 'titled', resetAt, isRendering), markReset }
}
