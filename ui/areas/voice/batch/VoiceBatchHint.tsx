import { useTranslation } from 'react-i18next'
import type { VoiceBatch } from '../work/voiceBatch'

interface VoiceBatchHintProps {
  batch: VoiceBatch
  /** A single voice is being made. */
  machineBusy: boolean
}

/** What the user has to do before voices can be made, and why the last batch was not accepted. */
export function VoiceBatchHint({ batch, machineBusy }: VoiceBatchHintProps) {
  const { t } = useTranslation()
  const hintKey = batchHintKey(batch, machineBusy)
  if (batch.submitting) return null
  return (
    <>
      {hintKey && <p className="text-muted-foreground text-sm">{t(hintKey)}</p>}
      {batch.errorKey && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {t(batch.errorKey)}
        </p>
      )}
    </>
  )
}

function batchHintKey({ sourceReady, summary }: VoiceBatch, machineBusy: boolean) {
  if (machineBusy) return 'voice.pendingBlock'
  if (!sourceReady) return 'voiceBatch.needVoice'
  return summary.pending.length === 0 && summary.started === 0 ? 'voiceBatch.needText' : null
}
