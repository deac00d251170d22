/*
 * Takes in what is to be read, as a single transcript or as the texts of a batch. The mode switch
 * and the intro dialog both go through handleBatchMode, and batch.active then picks the panel. The
 * single text lives in the flow's settings, from which the generate step takes its hint about a
 * missing text.
 */
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { useStepTexts } from '../../../project/useStepTexts'
import { VoiceBatchIntroDialog } from '../batch/VoiceBatchIntroDialog'
import { VoiceBatchModeSwitch } from '../batch/VoiceBatchModeSwitch'
import { VoiceBatchTextPanel } from '../batch/VoiceBatchTextPanel'
import { TranscriptCard } from '../form/TranscriptCard'
import { useVoiceFlow } from '../work/voiceFlow'

/** What is read: one text, or many. */
export function VoiceTextNode() {
  const { t } = useTranslation()
  // isRead holds only while the text equals that of the latest result exactly, so a single changed
  // character makes it unread again.
  const { state, actions } = useVoiceFlow()
  return (
    <NodeFrame
      label={t('voiceWorkflow.tabText')}
      step={useStepTexts('voiceWorkflow.step2')}
      actions={
        <>
          <VoiceBatchIntroDialog onTry={() => actions.handleBatchMode('batch')} />
          <VoiceBatchModeSwitch active={state.batch.active} onChange={actions.handleBatchMode} />
        </>
      }
    >
      <TargetHandle position="left" />
      {state.batch.active ? (
        <VoiceBatchTextPanel />
      ) : (
        <TranscriptCard
          className="h-[220px]"
          text={state.settings.text}
          balance={state.balance}
          isRead={state.resultJob?.text === state.settings.text}
          disabled={state.isBusy}
          onChange={(text) => actions.handleSettingsChange({ text })}
        />
      )}
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}
