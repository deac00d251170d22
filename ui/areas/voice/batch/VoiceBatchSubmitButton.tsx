import { RotateCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import type { VoiceBatch } from '../work/voiceBatch'

interface VoiceBatchSubmitButtonProps {
  batch: Pick<VoiceBatch, 'summary' | 'submitting' | 'canSubmit' | 'submit' | 'redoAll'>
  className?: string
}

/** Has the voices made that are missing, or all of them again. */
export function VoiceBatchSubmitButton({ batch, className }: VoiceBatchSubmitButtonProps) {
  const { t } = useTranslation()
  const { pending, credits, started, running, saving } = batch.summary
  const count = pending.length
  if (count === 0 && started > 0 && running === 0 && saving === 0) {
    return (
      <Button variant="outline" className={className} onClick={batch.redoAll}>
        <RotateCw />
        {t('voiceBatch.redoAll')}
      </Button>
    )
  }
  return (
    <Button className={className} disabled={!batch.canSubmit} onClick={batch.submit}>
      {batch.submitting ? (
        <>
          <Spinner />
          {t('voice.status.submitting')}
        </>
      ) : count === 0 ? (
        t('voice.generate')
      ) : (
        t('voiceBatch.generate', { count, credits })
      )}
    </Button>
  )
}
