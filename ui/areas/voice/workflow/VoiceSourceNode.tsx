import { useTranslation } from 'react-i18next'
import { CanvasHint } from '../../../kit/canvas/CanvasHint'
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
      <CanvasHint className="mt-3 w-full grid-cols-[1fr_auto] items-center" />
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
