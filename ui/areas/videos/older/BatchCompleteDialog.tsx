/*
 * Offers two ways on after a batch: keep the clips, or clear the pools and start anew. Keeping
 * them calls `onCreate` at once, while clearing first asks for confirmation in a second dialog and
 * then sends `RESET_POOLS` to the media pool actor.
 */
import { RefreshCw, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import {
  Dialog,
  DialogDescription,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { useVideoWorkflow } from '../workflow/videoWorkflow'

interface BatchCompleteDialogProps {
  /**
   * The parent holds the open state. Neither choice calls `onOpenChange`, so closing the dialog
   * after a choice is up to the handler of `onCreate`.
   */
  open: boolean
  onOpenChange(open: boolean): void
  /** Shows the form, with the clips that there are then. */
  onCreate(): void
}

/** Asks whether the next batch is made from the same clips. */
export function BatchCompleteDialog({ open, onOpenChange, onCreate }: BatchCompleteDialogProps) {
  const { t } = useTranslation()
  const { mediaPoolRef } = useVideoWorkflow()
  // True while the confirmation is showing, not once the user has agreed; agreeing runs
  // `startFresh`.
  const [isSure, setSure] = useState(false)

  // The reset has to go out before `onCreate`, since the form shows the clips that are in the
  // pools at that moment.
  function startFresh() {
    mediaPoolRef.send({ type: 'RESET_POOLS' })
    onCreate()
  }
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPopup className="max-w-md">
        <DialogHeader>
          <DialogTitle>{t('processing.batchCompleteTitle')}</DialogTitle>
          <DialogDescription>{t('processing.batchCompleteDesc')}</DialogDescription>
        </DialogHeader>
        <DialogPanel className="grid gap-2">
          <Option description={t('processing.keepPoolDesc')} onClick={onCreate}>
            <RefreshCw />
            {t('processing.keepPoolOption')}
          </Option>
          <Option
            className="text-destructive-foreground"
            description={t('processing.fullResetDesc')}
            onClick={() => setSure(true)}
          >
            <Trash2 />
            {t('processing.fullResetOption')}
          </Option>
        </DialogPanel>
        <Confirmation
          open={isSure}
          onOpenChange={setSure}
          title={t('processing.fullResetTitle')}
          description={t('processing.fullResetLoss')}
          cancel={t('import.cancel')}
        >
          <Button variant="destructive" onClick={startFresh}>
            {t('processing.fullResetOption')}
          </Button>
        </Confirmation>
      </DialogPopup>
    </Dialog>
  )
}

/**
 * `description` is taken out of the props so that it becomes the second line and not an attribute
 * of the button. The children, an icon and a label, share the first line.
 */
const Option = ({ description, children, ...props }: ButtonProps & { description: string }) => (
  <Button
    variant="outline"
    className="h-auto flex-col items-start gap-1 whitespace-normal py-3 text-start sm:h-auto"
    {...props}
  >
    <span className="flex items-center gap-2">{children}</span>
    <span className="font-normal text-muted-foreground text-sm">{description}</span>
  </Button>
)
