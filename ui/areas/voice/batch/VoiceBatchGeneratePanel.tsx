import { useVoiceFlow } from '../work/voiceFlow'
import { VoiceBatchCost } from './VoiceBatchCost'
import { VoiceBatchHint } from './VoiceBatchHint'
import { VoiceBatchProgress } from './VoiceBatchProgress'
import { VoiceBatchSubmitButton } from './VoiceBatchSubmitButton'

export function VoiceBatchGeneratePanel() {
  const { batch, balance } = useVoiceFlow().state
  const { summary, missing } = batch
  return (
    <div className="grid gap-4">
      <VoiceBatchProgress summary={summary} />
      {summary.pending.length > 0 && (
        <VoiceBatchCost summary={summary} balance={balance} missing={missing} />
      )}
      <VoiceBatchSubmitButton className="w-full" />
      <div className="grid gap-1 text-center empty:hidden">
        <VoiceBatchHint />
      </div>
    </div>
  )
}
