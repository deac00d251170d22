/*
 * Stacks the progress, the cost, the submit button and the hint for making the voices of a batch.
 * All of them draw on the shared voice state, and the cost appears only while something is
 * pending.
 */
import { useVoiceFlow } from '../work/voiceFlow'
import { VoiceBatchCost } from './VoiceBatchCost'
import { VoiceBatchHint } from './VoiceBatchHint'
import { VoiceBatchProgress } from './VoiceBatchProgress'
import { VoiceBatchSubmitButton } from './VoiceBatchSubmitButton'

interface VoiceBatchGeneratePanelProps {
  /** Else the user presses the same button under the canvas. */
  isInView?: boolean
}

/**
 * Out of view, the button is only outlined, so that it does not compete with the one under the
 * canvas.
 */
export function VoiceBatchGeneratePanel({ isInView = true }: VoiceBatchGeneratePanelProps) {
  const { batch, balance } = useVoiceFlow().state
  const { summary, missing } = batch
  return (
    <div className="grid gap-4">
      <VoiceBatchProgress summary={summary} />
      {summary.pending.length > 0 && (
        <VoiceBatchCost summary={summary} balance={balance} missing={missing} />
      )}
      <VoiceBatchSubmitButton className="w-full" variant={isInView ? 'default' : 'outline'} />
      <div className="grid gap-1 text-center empty:hidden">
        <VoiceBatchHint />
      </div>
    </div>
  )
}
