/*
 * Picks one of three views from the batch state: a button that makes everything again, a locked
 * button beside a cancel while the batch is being sent, or the button that sends what is pending.
 * They are tried in that order, so the last one also covers running voices and an empty batch.
 * Presses go through one wrapper that moves the focus before the action runs.
 */
import { RotateCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { Button, type ButtonProps } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { useCountsCredits, useVoiceFlow } from '../work/voiceFlow'

type VoiceBatchSubmitButtonProps = Pick<ButtonProps, 'variant'> & { className?: string }

/** Has the voices made that are missing, or all of them again. */
export function VoiceBatchSubmitButton({ variant, className = '' }: VoiceBatchSubmitButtonProps) {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const countsCredits = useCountsCredits()
  const { summary, submitting, canSubmit } = state.batch
  const { pending, credits, redone, started, running, saving } = summary
  const press = (act: () => void) => () => {
    focusNode('generate') // the button goes, or is off as long as voices are made
    act()
  }
  const count = pending.length
  // A voice that is running or not yet saved keeps this view away. With three boxes made and
  // saved, count is 0, started is 3, and running and saving are 0, so the redo is offered.
  if (count === 0 && started > 0 && running === 0 && saving === 0) {
    return (
      <Button variant="outline" className={className} onClick={press(actions.handleRedoAll)}>
        <RotateCw />
        {t('voiceBatch.redoAll')}
      </Button>
    )
  }
  if (submitting) {
    return (
      <div className={`flex gap-2 ${className}`}>
        <Button className="grow" disabled>
          <Spinner />
          {t('voice.status.submitting')}
        </Button>
        <Button variant="outline" onClick={press(actions.handleCancelBatch)}>
          {t('common.cancel')}
        </Button>
      </div>
    )
  }
  // With nothing pending the label has no number, and where credits aren't counted it leaves out
  // the price.
  return (
    <div className={`flex gap-2 ${className}`}>
      <Button
        variant={variant}
        className="grow"
        disabled={!canSubmit}
        onClick={press(actions.handleSubmitBatch)}
      >
        {count === 0
          ? t('voice.generate')
          : countsCredits
            ? t('voiceBatch.generate', { count, credits })
            : t('voiceBatch.generateFree', { count })}
      </Button>
      {redone > 0 && (
        <Button variant="outline" onClick={press(() => actions.handleKeepVoices())}>
          {t('common.cancel')}
        </Button>
      )}
    </div>
  )
}
