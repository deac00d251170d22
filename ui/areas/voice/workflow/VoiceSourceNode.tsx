import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { VoiceSourceCard } from '../form/VoiceSourceCard'
import { StandInNotice } from './StandInNotice'
import { useVoiceWorkflow } from './voiceWorkflow'

/** Whose voice reads. */
export function VoiceSourceNode() {
  const { t } = useTranslation()
  return (
    <NodeFrame label={t('voiceWorkflow.tabVoice')} className="w-[480px]">
      <VoiceSourceCard />
      <StandInNotice standIn={useVoiceWorkflow().state.standIn} />
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
