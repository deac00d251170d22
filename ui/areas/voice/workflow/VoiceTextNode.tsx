import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { VoiceBatchIntroDialog } from '../batch/VoiceBatchIntroDialog'
import { VoiceBatchModeSwitch } from '../batch/VoiceBatchModeSwitch'
import { VoiceBatchTextPanel } from '../batch/VoiceBatchTextPanel'
import { TranscriptCard } from '../form/TranscriptCard'
import { useVoiceWorkflow } from './voiceWorkflow'

/** What is read: one text, or many. */
export function VoiceTextNode() {
  const { t } = useTranslation()
  const { batch, jobs, content, balance, isBusy, handleTextChange } = useVoiceWorkflow()
  return (
    <NodeFrame
      label={t('voiceWorkflow.tabText')}
      className="w-[480px]"
      actions={
        <>
          <VoiceBatchIntroDialog onTry={batch.enable} />
          <VoiceBatchModeSwitch batch={batch} />
        </>
      }
    >
      <TargetHandle position="left" />
      {batch.active ? (
        <VoiceBatchTextPanel batch={batch} jobs={jobs} />
      ) : (
        <TranscriptCard
          className="h-[220px]"
          text={content.text}
          balance={balance}
          disabled={isBusy}
          onChange={handleTextChange}
        />
      )}
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}
