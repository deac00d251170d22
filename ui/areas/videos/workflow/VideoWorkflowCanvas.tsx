import { type Edge, type Node, type NodeProps, useNodesStore, useReactFlow } from '@xyflow/react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import type { PoolKey } from '../../../../common/videos'
import { canvasCursorStyle, WorkflowCanvas } from '../../../kit/canvas/WorkflowCanvas'
import {
  makeResetNode,
  WorkflowResetContext,
  WorkflowResetNode,
} from '../../../kit/canvas/WorkflowResetNode'
import { makeWorkflowEdge, STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { NextStepNode } from '../../../project/nextStep/NextStepNode'
import { StepLabel } from '../../../project/tutorial/StepLabel'
import { selectEstimatable } from '../work/pools'
import { CombineNode } from './CombineNode'
import { SECTION_COLORS } from './colors'
import { missingFiles } from './limitReason'
import { OutputNode } from './OutputNode'
import { PoolNode } from './PoolNode'
import { ResultsNode } from './ResultsNode'
import { Signpost } from './Signpost'
import { GENERATOR_SECTIONS } from './sections'
import { useDueView } from './useLeadTo'
import { isBusy, useBatch, useMediaPool, useShownOutputs, useVideoWorkflow } from './videoWorkflow'

type StepNodeType = Node<{ labelKey: 'workflow.step1' | 'workflow.step2' | 'workflow.step3' }>

function VideoStepLabelNode({ data: { labelKey } }: NodeProps<StepNodeType>) {
  const { t } = useTranslation()
  return (
    <StepLabel labelKey={labelKey} workflow="video-workflow">
      {labelKey === 'workflow.step1' && t('workflow.step1Note')}
    </StepLabel>
  )
}

const VideoNextNode = () => (
  <NextStepNode
    paths={useShownOutputs().map(({ path }) => path)}
    unit="video"
    workflow="video-workflow"
  />
)

const VIDEO_NODE_TYPES = {
  reset: WorkflowResetNode,
  step: VideoStepLabelNode,
  pool: PoolNode,
  combine: CombineNode,
  output: OutputNode,
  results: ResultsNode,
  next: VideoNextNode,
}

const POOL_WIDTH = 312
const POOL_STEP = POOL_WIDTH + 24
const SETTINGS_X = 2 * POOL_STEP + POOL_WIDTH + 96
const SETTINGS_Y = -56
const STEP_3_Y = 244

const label = (number: 1 | 2 | 3, x: number, y: number): StepNodeType => ({
  id: `step-${number}`,
  type: 'step',
  position: { x, y },
  data: { labelKey: `workflow.step${number}` },
})

const card = (
  type: keyof typeof VIDEO_NODE_TYPES,
  x: number,
  y: number,
  id: string = type,
  data = {},
): Node => ({
  id,
  type,
  position: { x, y },
  data,
  style: canvasCursorStyle,
})

const VIDEO_WORKFLOW_NODES: Node[] = [
  makeResetNode(2 * POOL_STEP + POOL_WIDTH, -156),
  label(1, 0, -156),
  label(2, SETTINGS_X, SETTINGS_Y - 100),
  label(3, SETTINGS_X, STEP_3_Y),
  ...GENERATOR_SECTIONS.flatMap(({ key, video, audio }, column) => {
    const pool = (poolKey: PoolKey, y: number) =>
      card('pool', column * POOL_STEP, y, poolKey, { poolKey, color: SECTION_COLORS[key] })
    return [pool(video, 0), pool(audio, 440)]
  }),
  card('combine', SETTINGS_X, SETTINGS_Y),
  card('output', SETTINGS_X, STEP_3_Y + 100),
  card('results', SETTINGS_X + 480, STEP_3_Y + 36),
  card('next', SETTINGS_X + 1040, STEP_3_Y + 100),
]

export function VideoWorkflowCanvas() {
  const { t } = useTranslation()
  const { mediaPoolRef, batchRef, hasTried, made } = useVideoWorkflow()
  const busy = useBatch(isBusy)
  const hasClips = useMediaPool(({ pools }) =>
    Object.values(pools).some(({ length }) => length > 0),
  )
  const hasVideos = made !== null && made.latest.length > 0
  const reset = {
    disabled: busy,
    onReset() {
      mediaPoolRef.send({ type: 'RESET_POOLS' })
      batchRef.send({ type: 'START_OVER' })
      hasTried.set(false)
    },
  }
  return (
    <WorkflowResetContext value={hasClips || hasVideos ? reset : null}>
      <WorkflowCanvas
        label={t('tools.videoWorkflow.name')}
        nodes={VIDEO_WORKFLOW_NODES}
        nodeTypes={VIDEO_NODE_TYPES}
        edges={useEdges()}
        due={useDueView()}
        signpost={<Signpost />}
      >
        <RoomForSettings />
      </WorkflowCanvas>
    </WorkflowResetContext>
  )
}

/** With voice-overs there are more settings: the third step makes way for them. */
function RoomForSettings() {
  const { updateNode } = useReactFlow()
  const height = useNodesStore(({ nodeLookup }) => nodeLookup.get('combine')?.measured.height ?? 0)
  const y = Math.max(STEP_3_Y, SETTINGS_Y + height + 32)
  useEffect(() => {
    updateNode('step-3', { position: { x: SETTINGS_X, y } })
    updateNode('output', { position: { x: SETTINGS_X, y: y + 100 } })
  }, [updateNode, y])
  return null
}

/** An arrow lights up as soon as the step where it starts has what the next one needs. */
function useEdges(): Edge[] {
  const { t } = useTranslation()
  const pools = useMediaPool((context) => context.pools)
  const max = useBatch(({ context }) => context.maxOutputCount)
  const busy = useBatch(isBusy)
  const isIdle = useBatch((batch) => batch.matches({ run: 'idle' }))
  const hasOutputs = useShownOutputs().length > 0
  const canGenerate = Boolean(max) && missingFiles(t, pools, selectEstimatable(pools)) === null
  return [
    ...GENERATOR_SECTIONS.flatMap(({ key, video, audio }) =>
      [video, audio].map((pool) =>
        makeWorkflowEdge(pool, 'combine', SECTION_COLORS[key], pools[pool].length > 0),
      ),
    ),
    makeWorkflowEdge('combine', 'output', STEP_COLOR, canGenerate),
    makeWorkflowEdge('output', 'results', STEP_COLOR, !isIdle || hasOutputs, busy),
    makeWorkflowEdge('results', 'next', STEP_COLOR, hasOutputs),
  ]
}
