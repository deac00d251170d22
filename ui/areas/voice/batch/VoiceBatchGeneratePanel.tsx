import type { VoiceBatch } from '../work/voiceBatch'
import { VoiceBatchCost } from './VoiceBatchCost'
import { VoiceBatchHint } from './VoiceBatchHint'
import { VoiceBatchProgress } from './VoiceBatchProgress'
import { VoiceBatchSubmitButton } from './VoiceBatchSubmitButton'

interface VoiceBatchGeneratePanelProps {
  batch: VoiceBatch
  /** A single voice is being made. */
  machineBusy: boolean
}

export const VoiceBatchGeneratePanel = ({ batch, machineBusy }: VoiceBatchGeneratePanelProps) => (
  <div className="grid gap-4">
    <VoiceBatchProgress summary={batch.summary} />
    {batch.summary.pending.length > 0 && <VoiceBatchCost batch={batch} />}
    <VoiceBatchSubmitButton batch={batch} className="w-full" />
    <div className="grid gap-1 text-center empty:hidden">
      <VoiceBatchHint batch={batch} machineBusy={machineBusy} />
    </div>
  </div>
)
