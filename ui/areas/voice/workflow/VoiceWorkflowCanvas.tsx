/*
 * Lays out the five steps of making a voice on a canvas and gives them their shared state. The
 * flow comes in as a prop and goes on through VoiceFlowContext, with the jobs from before the last
 * reset left out, so the steps, signpost and footer agree on what exists. The edges and the view
 * that is due are derived from that same context, which is why Canvas and Footer are components
 * below the provider.
 */
import { type Edge, useNodesStore } from '@xyflow/react'
import { useDeferredValue } from 'react'
import { useTranslation } from 'react-i18next'
import { placeSteps } from '../../../kit/canvas/placeSteps'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { useWorkflowResetMark } from '../../../kit/canvas/useWorkflowResetMark'
import { WorkflowCanvas } from '../../../kit/canvas/WorkflowCanvas'
import { WorkflowResetContext } from '../../../kit/canvas/WorkflowResetButton'
import { makeWorkflowEdge, STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { useOpenProject } from '../../../project/activeProject'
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

/**
 * Kept outside the components, because React Flow expects the same object on each render. The keys
 * are the step names used in STEPS and in the edges, so a rename has to be made in all three.
 */
const NODE_TYPES = {
  voice: VoiceSourceNode,
  text: VoiceTextNode,
  generate: VoiceGenerateNode,
  results: VoiceResultsNode,
  next: VoiceNextNode,
}

/**
 * Three columns: the voice, then text above generate, then results above next. The handles of the
 * nodes sit on the matching sides.
 */
const STEPS = placeSteps([
  { width: 480, steps: ['voice'] },
  { width: 480, steps: ['text', 'generate'] },
  { width: 480, steps: ['results', 'next'] },
])

/** The canvas of steps, and what stands around it. */
export function VoiceWorkflowCanvas({ flow }: { flow: VoiceFlow }) {
  const { id } = useOpenProject()
  const leadTo = useLeadTo()
  const { resetAt, markReset } = useWorkflowResetMark(id, 'voice-workflow')
  const { state, actions } = flow
  const { settings, batch } = state
  // A reset hides older voices here and doesn't delete them. A job made in the very millisecond of
  // the reset is hidden too, as is one whose date can't be parsed, since NaN > resetAt is false.
  const jobs = state.jobs.filter(({ createdAt }) => Date.parse(createdAt) > resetAt)
  const hasTexts =
    settings.text !== '' ||
    Object.values(batch.boxes).some((boxes) => boxes.some(({ text }) => text !== ''))
  // Not possible while the flow is locked or something is pending.
  const reset = {
    disabled: state.isLocked || state.hasPending,
    // Clears the inputs, then marks the time that hides the present jobs, then leads back to the
    // first step.
    onReset() {
      actions.handleReset()
      markReset()
      leadTo('voice')
    },
  }
  // With no voice chosen, no text and no visible job there is nothing to reset, and the context is
  // null. Text of spaces alone still counts here, though not for the edges.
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
  // Until the nodes are initialized, isInView can't be relied on to place the footer, so it waits
  // for both.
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
  // A batch counts as made when something was started and nothing is pending; an untouched batch,
  // with started at 0, does not.
  const isBatchMade = batch.active && started > 0 && pending.length === 0
  const hasNews = useNews(voiceWork)
  return (
    <WorkflowCanvas
      label={t('tools.voiceWorkflow.name')}
      nodes={STEPS}
      nodeTypes={NODE_TYPES}
      edges={useEdges()}
      due={dueView(isBusy || isDone || isFailed || isBatchMade || hasNews)}
      signpost={<VoiceSignpost />}
    />
  )
}

/** An arrow lights up as soon as the step where it starts has what the next one needs. */
function useEdges(): Edge[] {
  const { sourceReady, settings, isBusy, jobs, batch } = useVoiceFlow().state
  const { pending, running } = batch.summary
  // In a batch only pending texts light the arrow to generate, so it goes out again once all of
  // them are sent.
  const hasText = batch.active ? pending.length > 0 : settings.text.trim() !== ''
  // Also passed as the last argument of the edge to the results, which marks it as under way,
  // while finished voices alone only light it.
  const isMaking = isBusy || (batch.active && running > 0)
  const hasVoices = jobs.some(({ localPath }) => localPath)
  return [
    makeWorkflowEdge('voice', 'text', STEP_COLOR, sourceReady),
    makeWorkflowEdge('text', 'generate', STEP_COLOR, sourceReady && hasText),
    makeWorkflowEdge('generate', 'results', STEP_COLOR, isMaking || hasVoices, isMaking),
    makeWorkflowEdge('results', 'next', STEP_COLOR, hasVoices),
  ]
}
