import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { VoiceSourceCard } from '../form/VoiceSourceCard'
import { RealVoices } from './RealVoices'

/** Whose voice reads. */
export function VoiceSourceNode() {
  const { t } = useTranslation()
  return (
    <NodeFrame label={t('voiceWorkflow.tabVoice')} className="w-[480px]">
      <VoiceSourceCard />
      <RealVoices />
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
