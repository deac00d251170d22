import { useWorkflowResetMark } from '../../../kit/canvas/useWorkflowResetMark'
import { useOutputsSince } from '../../../project/outputs/workflowOutputs'
import type { OpenProject } from '../../../project/work'

/** The videos with titles that were made since the workflow was last started over, newest first. */
export function useTitleCardOutputs({ id, dir }: OpenProject, isRendering: boolean) {
  const { resetAt, markReset } = useWorkflowResetMark(id, 'title-workflow')
  return { outputs: useOutputsSince(dir, 'titled', resetAt, isRendering), markReset }
}
