/*
 * Repeats the cost, the progress, the hint and the main buttons of the batch in one bar. It reads
 * the same shared voice state as the panel on the canvas, so the two agree without passing
 * anything between them.
 */
import { HIDDEN_UNLESS_FOCUSED } from '../../../kit/canvas/markers'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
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
  // While voices are pending the bar shows their cost; the button that sends voices on waits until
  // none is pending or running and at least one is ready.
  const isPending = summary.pending.length > 0
  // Once the next step is in view, which has the same button, this one gets a hiding class instead
  // of being removed, so it stays in the document and can keep the focus.
  const seesNext = useIsInView('next')
  return (
    <footer className="flex items-center gap-6 rounded-2xl border bg-card px-4 py-3">
      <div className="flex min-w-0 grow flex-wrap items-center gap-x-6 gap-y-1">
        {isPending && (
          <VoiceBatchCost summary={summary} balance={balance} missing={missing} inline />
        )}
        <VoiceBatchProgress summary={summary} />
        <VoiceBatchHint />
      </div>
      <div className="flex shrink-0 gap-2">
        <VoiceBatchSubmitButton />
        {readyVoiceCount(summary) > 0 && !isPending && summary.running === 0 && (
          <SendToPoolsButton summary={summary} className={seesNext ? HIDDEN_UNLESS_FOCUSED : ''} />
        )}
      </div>
    </footer>
  )
}
