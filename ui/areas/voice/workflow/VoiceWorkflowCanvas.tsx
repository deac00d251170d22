import { type Edge, type Node, type NodeProps, useNodesStore, useReactFlow } from '@xyflow/react'
import { useDeferredValue, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { useWorkflowResetMark } from '../../../kit/canvas/useWorkflowResetMark'
import { canvasCursorStyle, WorkflowCanvas } from '../../../kit/canvas/WorkflowCanvas'
import {
  makeResetNode,
  WorkflowResetContext,
  WorkflowResetNode,
} from '../../../kit/canvas/WorkflowResetNode'
import { makeWorkflowEdge, STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { useOpenProject } from '../../../project/activeProject'
import { StepLabel } from '../../../project/tutorial/StepLabel'
import { useNews } from '../../../project/work'
import { VoiceBatchFooter } from '../batch/VoiceBatchFooter'
import { useVoiceFlow, type VoiceFlow, VoiceFlowContext } from '../work/voiceFlow'
import { voiceWork } from '../work/voiceWork'
import { dueView, useLeadTo } from './useLeadTo'
import { VoiceGenerateNode } from './VoiceGenerateNode'
import { VoiceNextNode } from './VoiceNextNode'
import { VoiceResultsNode } from './VoiceResultsNode'
import { VoiceSignpost } from './VoiceSignpost'
import { VoiceSourceNode } from './VoiceSourceNode'
import { VoiceTextNode } from './VoiceTextNode'

type StepNodeType = Node<{ labelKey: `voiceWorkflow.step${1 | 2 | 3}` }>

const VoiceStepLabelNode = ({ data: { labelKey } }: NodeProps<StepNodeType>) => (
  <StepLabel labelKey={labelKey} workflow="voice-workflow" />
)

const VOICE_NODE_TYPES = {
  reset: WorkflowResetNode,
  step: VoiceStepLabelNode,
  voice: VoiceSourceNode,
  text: VoiceTextNode,
  generate: VoiceGenerateNode,
  results: VoiceResultsNode,
  next: VoiceNextNode,
}

const TOP = -120
const COLUMN = 480 + 40
const RESULTS_Y = TOP + 36
/** Below the texts, which take so much room. */
const belowTexts = (height: number) => ({ 'step-3': height - 10, generate: height + 78 })
const { 'step-3': STEP_3_Y, generate: GENERATE_Y } = belowTexts(220)

const label = (number: 1 | 2 | 3, x: number, y: number): StepNodeType => ({
  id: `step-${number}`,
  type: 'step',
  position: { x, y },
  data: { labelKey: `voiceWorkflow.step${number}` },
})

const card = (id: keyof typeof VOICE_NODE_TYPES, x: number, y: number): Node => ({
  id,
  type: id,
  position: { x, y },
  data: {},
  style: canvasCursorStyle,
})

const VOICE_WORKFLOW_NODES: Node[] = [
  makeResetNode(480, TOP),
  label(1, 0, TOP),
  card('voice', 0, 0),
  label(2, COLUMN, TOP),
  card('text', COLUMN, -28),
  label(3, COLUMN, STEP_3_Y),
  card('generate', COLUMN, GENERATE_Y),
  card('results', 2 * COLUMN, RESULTS_Y),
  card('next', 2 * COLUMN, RESULTS_Y + 412),
]

/** The canvas of steps, and what stands around it. */
export function VoiceWorkflowCanvas({ flow }: { flow: VoiceFlow }) {
  const { id } = useOpenProject()
  const leadTo = useLeadTo()
  const { resetAt, markReset } = useWorkflowResetMark(id, 'voice-workflow')
  const { state, actions } = flow
  const { settings, batch } = state
  const jobs = state.jobs.filter(({ createdAt }) => Date.parse(createdAt) > resetAt)
  const hasTexts =
    settings.text !== '' ||
    Object.values(batch.boxes).some((boxes) => boxes.some(({ text }) => text !== ''))
  const reset = {
    disabled: state.isLocked || state.hasPending,
    onReset() {
      actions.handleReset()
      markReset()
      leadTo('voice')
    },
  }
  const hasInput = state.sourceReady || hasTexts || jobs.length > 0
  return (
    <VoiceFlowContext value={{ actions, state: { ...state, jobs } }}>
      <WorkflowResetContext value={hasInput ? reset : null}>
        <div className="flex h-full flex-col gap-2">
          <div className="min-h-0 grow">
            <Canvas />
          </div>
          {batch.active && <Footer />}
        </div>
      </WorkflowResetContext>
    </VoiceFlowContext>
  )
}

/** Nothing while the user sees the same above. */
function Footer() {
  const isPlaced = useNodesStore(({ nodesInitialized }) => nodesInitialized)
  const isInView = useIsInView('generate')
  // The canvas gets another height from it, which it doesn't take while it measures its nodes.
  const isShown = useDeferredValue(isPlaced && !isInView)
  return isShown && <VoiceBatchFooter />
}

function Canvas() {
  const { t } = useTranslation()
  const { isBusy, isDone, isFailed, batch } = useVoiceFlow().state
  const { pending, started } = batch.summary
  const isBatchMade = batch.active && started > 0 && pending.length === 0
  const hasNews = useNews(voiceWork)
  return (
    <WorkflowCanvas
      label={t('tools.voiceWorkflow.name')}
      nodes={VOICE_WORKFLOW_NODES}
      nodeTypes={VOICE_NODE_TYPES}
      edges={useEdges()}
      due={dueView(isBusy || isDone || isFailed || isBatchMade || hasNews)}
      signpost={<VoiceSignpost />}
    >
      <RoomForTexts />
    </WorkflowCanvas>
  )
}

/** The boxes of a batch take more room than a single text: what is below makes way. */
function RoomForTexts() {
  const { updateNode } = useReactFlow()
  const height = useNodesStore(({ nodeLookup }) => nodeLookup.get('text')?.measured.height ?? 0)
  useEffect(() => {
    for (const [id, y] of Object.entries(belowTexts(height))) {
      updateNode(id, ({ position }) => ({ position: { ...position, y } }))
    }
  }, [updateNode, height])
  return null
}

/** An arrow lights up as soon as the step where it starts has what the next one needs. */
function useEdges(): Edge[] {
  const { sourceReady, settings, isBusy, jobs, batch } = useVoiceFlow().state
  const { pending, running } = batch.summary
  const hasText = batch.active ? pending.length > 0 : settings.text.trim() !== ''
  const isMaking = isBusy || (batch.active && running > 0)
  const hasVoices = jobs.some(({ localPath }) => localPath)
  return [
    makeWorkflowEdge('voice', 'text', STEP_COLOR, sourceReady),
    makeWorkflowEdge('text', 'generate', STEP_COLOR, sourceReady && hasText),
    makeWorkflowEdge('generate', 'results', STEP_COLOR, isMaking || hasVoices, isMaking),
    makeWorkflowEdge('results', 'next', STEP_COLOR, hasVoices),
  ]
}
