import type { Edge } from '@xyflow/react'
import { useTranslation } from 'react-i18next'
import type { PoolKey } from '../../../../common/videos'
import { StepHead } from '../../../kit/canvas/nodeParts'
import { type Above, makeStep, placeSteps, type Step } from '../../../kit/canvas/placeSteps'
import { WorkflowCanvas } from '../../../kit/canvas/WorkflowCanvas'
import { WorkflowResetButton, WorkflowResetContext } from '../../../kit/canvas/WorkflowResetButton'
import { makeWorkflowEdge, STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { NextStepNode } from '../../../project/nextStep/NextStepNode'
import { useStepTexts } from '../../../project/useStepTexts'
import { selectEstimatable } from '../work/pools'
import { CombineNode } from './CombineNode'
import { SECTION_COLORS } from './colors'
import { missingFiles } from './limitReason'
import { OutputNode } from './OutputNode'
import { PoolNode, type PoolNodeType } from './PoolNode'
import { ResultsNode } from './ResultsNode'
import { Signpost } from './Signpost'
import { GENERATOR_SECTIONS } from './sections'
import { useDueView } from './useLeadTo'
import { isBusy, useBatch, useMediaPool, useShownOutputs, useVideoWorkflow } from './videoWorkflow'

/** Above the clips of all sections. */
function MediaNode() {
  const { t } = useTranslation()
  return (
    <StepHead {...useStepTexts('workflow.step1')} actions={<WorkflowResetButton />}>
      <p>{t('workflow.step1Note')}</p>
    </StepHead>
  )
}

const VideoNextNode = () => (
  <NextStepNode
    paths={useShownOutputs().map(({ path }) => path)}
    unit="video"
    workflow="video-workflow"
    isDue={useBatch((batch) => batch.matches({ run: 'complete' }))}
    isBeside
  />
)

const NODE_TYPES = {
  media: MediaNode,
  pool: PoolNode,
  combine: CombineNode,
  output: OutputNode,
  results: ResultsNode,
  next: VideoNextNode,
}

const POOL = { width: 314, gap: 24, top: 116 }

/** From one column of clips to the next. */
const POOL_STEP = POOL.width + POOL.gap

const POOLS: Step[] = GENERATOR_SECTIONS.flatMap(({ key, video, audio }, column) => {
  const pool = (poolKey: PoolKey, above?: Above) => {
    const data: PoolNodeType['data'] = { poolKey, color: SECTION_COLORS[key], above }
    return makeStep('pool', { x: column * POOL_STEP, y: POOL.top }, POOL.width, data, poolKey)
  }
  return [pool(video), pool(audio, { id: video, gap: 52 })]
})

// The second column fits beside the clips on a large screen, and beside the results on a small one.
const COLUMNS = placeSteps([
  { width: GENERATOR_SECTIONS.length * POOL_STEP - POOL.gap, steps: ['media'], gap: 72 },
  { width: 468, steps: ['combine', 'output'] },
  { width: 480, steps: ['results'], gap: 72 },
  { width: 420, steps: ['next'] },
])

/** In the order in which the keyboard and screen readers go through them. */
const STEPS: Step[] = [...COLUMNS.slice(0, 1), ...POOLS, ...COLUMNS.slice(1)]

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
        nodes={STEPS}
        nodeTypes={NODE_TYPES}
        edges={useEdges()}
        due={useDueView()}
        signpost={<Signpost />}
      />
    </WorkflowResetContext>
  )
}

/** Both rows come together before the next step. */
const JOINING = {
  type: 'smoothstep',
  pathOptions: { borderRadius: 16, offset: 14, stepPosition: 0 },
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
  // In the order of the videos: a section hands on what those before it have, too.
  const edgesOf = (type: 'audio' | 'video') =>
    GENERATOR_SECTIONS.map((section, index) => {
      const next = GENERATOR_SECTIONS[index + 1]?.[type]
      const upToHere = GENERATOR_SECTIONS.slice(0, index + 1)
      const isFilled = upToHere.every((each) => pools[each[type]].length > 0)
      const color = SECTION_COLORS[section.key]
      return next
        ? makeWorkflowEdge(section[type], next, color, isFilled)
        : { ...makeWorkflowEdge(section[type], 'combine', color, isFilled), ...JOINING }
    })
  return [
    ...edgesOf('audio'),
    ...edgesOf('video'), // on top where both end, as the voice-overs may be left out
    makeWorkflowEdge('combine', 'output', STEP_COLOR, canGenerate),
    makeWorkflowEdge('output', 'results', STEP_COLOR, !isIdle || hasOutputs, busy),
    makeWorkflowEdge('results', 'next', STEP_COLOR, hasOutputs),
  ]
}
