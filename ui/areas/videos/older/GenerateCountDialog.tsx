/*
 * Lets the user pick a number of videos and starts the batch with it. The picked number lives in
 * the batch actor, not in the dialog: the stepper sends it there as a setting and reads it back,
 * so it outlives the closing of the dialog. What the button shows and sends is that number fitted
 * to the limit, and the note on repeats is worked out from the same fitted number.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { LimitReasonNotice } from '../workflow/LimitReasonNotice'
import { useBatch, useVideoWorkflow } from '../workflow/videoWorkflow'
import { useVideoWorkflowTexts } from '../workflow/videoWorkflowTexts'

interface GenerateCountDialogProps {
  /** So many videos can be made. */
  max: number
  open: boolean
  onOpenChange(open: boolean): void
}

/** Asks how many videos there are to be, and has them made. */
export function GenerateCountDialog({ max, open, onOpenChange }: GenerateCountDialogProps) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const { batchRef } = useVideoWorkflow()
  const wanted = useBatch(({ context }) => context.count)
  const newCount = useBatch(({ context }) => context.newOutputCount)
  const isEstimating = useBatch((batch) => batch.matches({ estimate: 'estimating' }))
  // The limit can be below the number chosen earlier: with 10 wanted and a max of 7, this gives 7.
  // The outer bound keeps it at 1 even where max is 0. With 5 new outputs, a count of 7 makes the
  // note speak of 2 repeats.
  const count = Math.max(1, Math.min(wanted, max))
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPopup className="max-w-md">
        <DialogHeader>
          <DialogTitle>{t('review.generateDialogTitle')}</DialogTitle>
          <DialogDescription>{t('review.generateDialogDesc', { max })}</DialogDescription>
        </DialogHeader>
        <DialogPanel className="grid gap-3">
          <div className="flex items-center gap-3">
            <NumberStepper
              aria-label={t('review.generateDialogTitle')}
              value={wanted}
              onChange={(value) =>
                batchRef.send({ type: 'SET', change: { count: Math.round(value) } })
              }
              min={1}
              max={max}
            />
            <span className="text-muted-foreground text-sm">{t('review.maxCount', { max })}</span>
          </div>
          <LimitReasonNotice />
          {count > newCount && !isEstimating && (
            <p className="text-sm text-warning-foreground">{texts.repeats(count - newCount)}</p>
          )}
        </DialogPanel>
        <DialogFooter>
          <DialogClose render={<Button variant="outline" />}>
            {t('review.overwriteCancel')}
          </DialogClose>
          <Button
            disabled={isEstimating}
            onClick={() => {
              onOpenChange(false)
              // Sends the fitted count, so that the batch gets the number on the button, not the
              // raw one in the stepper.
              batchRef.send({ type: 'GENERATE', count })
            }}
          >
            {t('review.generateCount', { count })}
          </Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}
