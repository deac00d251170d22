/*
 * Lets the user set the reading speed and start the generation, for one text or for a batch. The
 * speed goes into the settings through the flow's actions, and the panel inside the card follows
 * batch.active. The single panel submits, moves the view to the results on success, and otherwise
 * shows the problem or a hint.
 */
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { useStepTexts } from '../../../project/useStepTexts'
import { VoiceBatchGeneratePanel } from '../batch/VoiceBatchGeneratePanel'
import { SpeedCard } from '../form/SpeedCard'
import { useVoiceFlow } from '../work/voiceFlow'
import { useLeadTo } from './useLeadTo'

/** How fast the voice reads, and the button that has it made. */
export function VoiceGenerateNode() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const isInView = useIsInView('generate') // else a signpost to it stands out, or the same under the canvas
  return (
    <NodeFrame label={t('voiceWorkflow.tabGenerate')} step={useStepTexts('voiceWorkflow.step3')}>
      <TargetHandle position="top" />
      <SpeedCard
        speed={state.settings.speed}
        disabled={state.isLocked}
        onChange={(speed) => actions.handleSettingsChange({ speed })}
      >
        {state.batch.active ? (
          <VoiceBatchGeneratePanel isInView={isInView} />
        ) : (
          <VoiceSingleGeneratePanel isInView={isInView} />
        )}
      </SpeedCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

/**
 * The button takes its emphasis from isInView: out of view it is only outlined, so that it doesn't
 * compete with the signpost.
 */
function VoiceSingleGeneratePanel({ isInView }: { isInView: boolean }) {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const hintKey = useHintKey()
  const leadTo = useLeadTo()

  // Moves on only if handleSubmit resolves to something truthy; otherwise the user stays here,
  // where state.problem is shown.
  async function generate() {
    if (await actions.handleSubmit()) leadTo('results')
  }

  return (
    <div className="grid gap-2 text-center text-sm">
      <Button
        variant={isInView ? 'default' : 'outline'}
        disabled={!state.canGenerate}
        onClick={generate}
      >
        {t('voice.generate')}
      </Button>
      {state.problem && (
        <p role="alert" className="text-destructive-foreground">
          {t(state.problem)}
        </p>
      )}
      {hintKey && <p className="text-muted-foreground">{t(hintKey)}</p>}
    </div>
  )
}

/** What keeps the button from being pressed. */
function useHintKey() {
  // The first reason that applies wins, so at most one hint is shown. While busy there is none. A
  // sourceProblem is itself a translation key. The text comes last and is trimmed, so three spaces
  // count as no text.
  const { isBusy, hasPending, sourceProblem, settings } = useVoiceFlow().state
  if (isBusy) return null
  if (hasPending) return 'voice.pendingBlock'
  if (sourceProblem) return sourceProblem
  return settings.text.trim() === '' ? 'voiceBatch.needText' : null
}
