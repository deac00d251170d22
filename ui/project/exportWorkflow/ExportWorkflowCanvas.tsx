import type { Node, NodeProps } from '@xyflow/react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { canvasCursorStyle, WorkflowCanvas } from '../../kit/canvas/WorkflowCanvas'
import {
  makeResetNode,
  WorkflowResetContext,
  WorkflowResetNode,
} from '../../kit/canvas/WorkflowResetNode'
import { makeWorkflowEdge, STEP_COLOR } from '../../kit/canvas/workflowEdge'
import { useOpenProject } from '../activeProject'
import { NextStepNode } from '../nextStep/NextStepNode'
import { latestOutputs } from '../outputNames'
import { StepLabel } from '../tutorial/StepLabel'
import { ExportSignpost } from './ExportSignpost'
import { isAllDone } from './exportPlan'
import { type ExportWorkflow, ExportWorkflowContext, useExportWorkflow } from './exportWorkflow'
import { viewOf } from './useLeadTo'

type StepNodeType = Node<{ step: 1 | 2 | 3 }>

function StepNode({ data: { step } }: NodeProps<StepNodeType>) {
  const { id, texts } = useExportWorkflow()
  return <StepLabel labelKey={`${texts}.step${step}`} workflow={id} />
}

function NextNode() {
  const { id, pathsInOrder } = useExportWorkflow()
  return <NextStepNode paths={pathsInOrder} unit="video" workflow={id} arrowFrom="top" />
}

/** The same in all workflows. */
const COMMON_NODES = { reset: WorkflowResetNode, step: StepNode, next: NextNode }

/** The nodes that each workflow has of its own. */
type OwnNodes = Record<'videos' | 'edit' | 'export' | 'results', () => ReactNode>

export const exportNodeTypes = (own: OwnNodes) => ({ ...COMMON_NODES, ...own })

const TOP = -120
const WIDTH = 480
const COLUMN = WIDTH + 40
const STEP_3_Y = 182
const RESULTS_Y = TOP + 36

const label = (step: 1 | 2 | 3, x: number, y: number): StepNodeType => ({
  id: `step-${step}`,
  type: 'step',
  position: { x, y },
  data: { step },
})

const card = (id: keyof OwnNodes | 'next', x: number, y: number): Node => ({
  id,
  type: id,
  position: { x, y },
  data: {},
  style: canvasCursorStyle,
})

const NODES: Node[] = [
  makeResetNode(WIDTH, TOP),
  label(1, 0, TOP),
  card('videos', 0, 0),
  label(2, COLUMN, TOP),
  card('edit', COLUMN, -28),
  label(3, COLUMN, STEP_3_Y),
  card('export', COLUMN, STEP_3_Y + 92),
  card('results', 2 * COLUMN, RESULTS_Y),
  card('next', 2 * COLUMN + 20, RESULTS_Y + 532),
]

interface ExportWorkflowCanvasProps extends ExportWorkflow {
  nodeTypes: ReturnType<typeof exportNodeTypes>
  /** Forgets the videos and hides what was exported. */
  onReset(): void
}

/** From many videos, over what the user makes of them, to new files. */
export function ExportWorkflowCanvas(props: ExportWorkflowCanvasProps) {
  const { nodeTypes, onReset, ...rest } = props
  const { dir } = useOpenProject()
  const workflow = { ...rest, pathsInOrder: latestOutputs(dir, rest.pathsInOrder) }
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
          nodes={NODES}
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
