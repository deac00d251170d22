/*
 * Puts the choice of a voice, and what is to be said about real voices, into the first step of the
 * canvas. It has no target handle, as no edge leads here. The reset button gets no props; the
 * canvas provides the reset through WorkflowResetContext.
 */
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { WorkflowResetButton } from '../../../kit/canvas/WorkflowResetButton'
import { useStepTexts } from '../../../project/useStepTexts'
import { VoiceSourceCard } from '../form/VoiceSourceCard'
import { RealVoices } from './RealVoices'

/** Whose voice reads. */
export function VoiceSourceNode() {
  const { t } = useTranslation()
  return (
    <NodeFrame
      label={t('voiceWorkflow.tabVoice')}
      step={useStepTexts('voiceWorkflow.step1')}
      actions={<WorkflowResetButton />}
    >
      <VoiceSourceCard />
      <RealVoices />
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
