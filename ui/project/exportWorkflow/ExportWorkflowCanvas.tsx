import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { placeSteps } from '../../kit/canvas/placeSteps'
import { WorkflowCanvas } from '../../kit/canvas/WorkflowCanvas'
import { WorkflowResetContext } from '../../kit/canvas/WorkflowResetButton'
import { makeWorkflowEdge, STEP_COLOR } from '../../kit/canvas/workflowEdge'
import { useOpenProject } from '../activeProject'
import { NextStepNode } from '../nextStep/NextStepNode'
import { latestOutputs } from '../outputNames'
import { inMadeOrder } from '../outputs/madeOrder'
import { ExportSignpost } from './ExportSignpost'
import { isAllDone } from './exportPlan'
import {
  dueStep,
  ExportWorkflowContext,
  type OwnWorkflow,
  useExportWorkflow,
} from './exportWorkflow'
import { viewOf } from './useLeadTo'

function NextNode() {
  const { id, pathsInOrder, newPaths, due } = useExportWorkflow()
  return (
    <NextStepNode
      paths={pathsInOrder}
      unit="video"
      workflow={id}
      isDue={due === 'next' && !newPaths} // else the user most likely goes on with the new ones
    />
  )
}

/** The nodes that each workflow has of its own. */
type OwnNodes = Record<'videos' | 'edit' | 'export' | 'results', () => ReactNode>

export const exportNodeTypes = (own: OwnNodes) => ({ next: NextNode, ...own })

const STEPS = placeSteps([
  { width: 480, steps: ['videos'] },
  { width: 480, steps: ['edit', 'export'] },
  { width: 480, steps: ['results', 'next'] },
])

interface ExportWorkflowCanvasProps extends OwnWorkflow {
  nodeTypes: ReturnType<typeof exportNodeTypes>
  /** Forgets the videos and hides what was exported. */
  onReset(): void
}

/** From many videos, over what the user makes of them, to new files. */
export function ExportWorkflowCanvas(props: ExportWorkflowCanvasProps) {
  const { nodeTypes, onReset, ...rest } = props
  const { dir } = useOpenProject()
  const pathsInOrder = latestOutputs(
    dir,
    inMadeOrder(rest.files).map(({ path }) => path),
  )
  const { paths = [], earlier = [] } = rest.summary ?? {}
  // Of a video that the user has taken off the list meanwhile, nothing goes on.
  const present = rest.plan.done.flatMap(({ exported }) => exported?.files ?? [])
  const goesAlong = (path: string) =>
    earlier.includes(path) && present.includes(path) && !paths.includes(path)
  const justMade = [...pathsInOrder.filter(goesAlong), ...paths]
  // Else there are earlier ones, or the list of files is a moment behind.
  const areAll =
    justMade.length === pathsInOrder.length && justMade.every((path) => pathsInOrder.includes(path))
  const workflow = {
    ...rest,
    pathsInOrder,
    newPaths: justMade.length > 0 && !areAll ? justMade : null,
    due: dueStep(rest),
  }
  const { t } = useTranslation()
  const { texts, hasVideos, plan, isBusy, run, summary, files } = workflow
  const isExporting = run !== null
  const hasFiles = files.length > 0
  const isReady = plan.due.length + plan.done.length > 0
  return (
    <ExportWorkflowContext value={workflow}>
      <WorkflowResetContext value={hasVideos || hasFiles ? { disabled: isBusy, onReset } : null}>
        <WorkflowCanvas
          label={t(`tools.${texts}.name`)}
          nodes={STEPS}
          nodeTypes={nodeTypes}
          // An arrow lights up as soon as the step where it starts has what the next one needs.
          edges={[
            makeWorkflowEdge('videos', 'edit', STEP_COLOR, hasVideos),
            makeWorkflowEdge('edit', 'export', STEP_COLOR, isReady),
            makeWorkflowEdge('export', 'results', STEP_COLOR, isExporting || hasFiles, isExporting),
            makeWorkflowEdge('results', 'next', STEP_COLOR, hasFiles),
          ]}
          due={viewOf(run || summary || isAllDone(plan) ? 'results' : 'videos')}
          signpost={<ExportSignpost />}
        />
      </WorkflowResetContext>
    </ExportWorkflowContext>
  )
}
