import { useTranslation } from 'react-i18next'
import { useVoiceFlow } from '../work/voiceFlow'

/** What the user has to do before voices can be made, and why the last batch was not accepted. */
export function VoiceBatchHint() {
  const { t } = useTranslation()
  const { submitting, errorKey } = useVoiceFlow().state.batch
  const hintKey = useHintKey()
  if (submitting) return null
  return (
    <>
      {hintKey && <p className="text-muted-foreground text-sm">{t(hintKey)}</p>}
      {errorKey && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {t(errorKey)}
        </p>
      )}
    </>
  )
}

function useHintKey() {
  const { isBusy, sourceProblem, batch } = useVoiceFlow().state
  if (isBusy) return 'voice.pendingBlock'
  if (sourceProblem) return sourceProblem
  const { pending, started } = batch.summary
  return pending.length === 0 && started === 0 ? 'voiceBatch.needText' : null
}
