import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { VoiceSourceCard } from '../form/VoiceSourceCard'
import { useVoiceFlow } from '../work/voiceFlow'
import { StandInNotice } from './StandInNotice'

/** Whose voice reads. */
export function VoiceSourceNode() {
  const { t } = useTranslation()
  return (
    <NodeFrame label={t('voiceWorkflow.tabVoice')} className="w-[480px]">
      <VoiceSourceCard />
      <StandInNotice standIn={useVoiceFlow().state.standIn} />
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
