import { useVoiceFlow } from '../work/voiceFlow'
import { readyVoiceCount, SendToPoolsButton } from './SendToPoolsButton'
import { VoiceBatchCost } from './VoiceBatchCost'
import { VoiceBatchHint } from './VoiceBatchHint'
import { VoiceBatchProgress } from './VoiceBatchProgress'
import { VoiceBatchSubmitButton } from './VoiceBatchSubmitButton'

/** Stands under the canvas while the step that has the voices made is out of view. */
export function VoiceBatchFooter() {
  const { batch, balance } = useVoiceFlow().state
  const { summary, missing } = batch
  const isPending = summary.pending.length > 0
  return (
    <footer className="flex flex-wrap items-center gap-x-6 gap-y-2 rounded-2xl border bg-card px-4 py-3">
      {isPending && <VoiceBatchCost summary={summary} balance={balance} missing={missing} inline />}
      <VoiceBatchProgress summary={summary} />
      <VoiceBatchHint />
      <div className="ms-auto flex flex-wrap gap-2">
        <VoiceBatchSubmitButton />
        {readyVoiceCount(summary) > 0 && !isPending && summary.running === 0 && (
          <SendToPoolsButton summary={summary} />
        )}
      </div>
    </footer>
  )
}
