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
  const flow = useVoiceWorkflow()
  return (
    <NodeFrame label={t('voiceWorkflow.tabVoice')} className="w-[480px]">
      <VoiceSourceCard
        genMode={flow.genMode}
        disabled={flow.isBusy || flow.batch.submitting}
        designSource={flow.designSource}
        cloneSource={flow.cloneSource}
        userVoices={flow.userVoices}
        probe={flow.probe}
        refClip={flow.refClip}
        uploadConfirmed={flow.uploadConfirmed}
        onGenModeChange={flow.handleGenModeChange}
        onDesignChange={flow.setDesignSource}
        onCloneChange={flow.setCloneSource}
        onPickAudio={flow.pickAudio}
        onUploadConfirmedChange={flow.setUploadConfirmed}
        onReloadUserVoices={flow.reloadUserVoices}
        onRenameUserVoice={flow.renameUserVoice}
        onRemoveUserVoice={flow.removeUserVoice}
      />
      <StandInNotice standIn={flow.standIn} />
      <CanvasHint className="mt-3 w-full grid-cols-[1fr_auto] items-center" />
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
