/*
 * Shows the upload schedule in a dialog that is steered by the hook's result given as tip. The
 * hook's side holds whether it is open and what is dismissed; only the tick of the checkbox is
 * kept here. The close button and the dialog's own ways of closing share one function, which picks
 * between dismissing for today and merely closing.
 */
import { Info } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { Checkbox } from '../../kit/controls/Checkbox'
import { Label } from '../../kit/controls/Label'
import {
  Dialog,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../kit/overlays/Dialog'
import type { useSafeUploadTip } from './useSafeUploadTip'
import { SafeUploadScheduleList } from './workflow/SafeUploadScheduleList'

/** How to begin with a new channel without being taken for spam. */
export function SafeUploadTipDialog({ tip }: { tip: ReturnType<typeof useSafeUploadTip> }) {
  const { t } = useTranslation()
  const [isDismissed, setDismissed] = useState(false)
  // Both conditions are needed: a tick left from an earlier opening stays in the state, and must
  // not dismiss anything when the dialog is shown without the checkbox.
  const close = () =>
    tip.showDismissOption && isDismissed ? tip.handleDismissToday() : tip.handleOpenChange(false)
  return (
    <Dialog open={tip.isOpen} onOpenChange={close}>
      <DialogPopup className="max-w-md">
        <DialogHeader>
          <DialogTitle className="flex items-center gap-3">
            <span className="rounded-full bg-warning/12 p-2 text-warning-foreground">
              <Info aria-hidden className="size-4" />
            </span>
            {t('safeUploadTip.title')}
          </DialogTitle>
          <DialogDescription>{t('safeUploadTip.description')}</DialogDescription>
        </DialogHeader>
        <DialogPanel>
          <SafeUploadScheduleList className="text-sm" />
        </DialogPanel>
        <DialogFooter className="items-center">
          {tip.showDismissOption && (
            <Label className="me-auto font-normal">
              <Checkbox checked={isDismissed} onCheckedChange={setDismissed} />
              {t('safeUploadTip.dismissCheckbox')}
            </Label>
          )}
          <Button onClick={close}>{t('safeUploadTip.confirm')}</Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}
