/*
 * Lets the user choose what kind of file to export, with one button per entry of EXPORT_FORMATS.
 * The format's own name serves as the key of the row and as part of its two text keys, so a new
 * format needs a text under its name and another under its name with Hint. The dialog keeps no
 * state: open comes from the parent, and both the choice and the closing are reported back to it.
 */
import { ChevronRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { ExportFormat } from '../../../../common/editor'
import {
  Dialog,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { BlackParts } from './BlackParts'
import { EXPORT_FORMATS } from './exportFormats'

interface ExportFormatDialogProps {
  open: boolean
  /**
   * Picking does not close the dialog by itself; the parent has to set open to false.
   */
  onPick(format: ExportFormat): void
  onClose(): void
}

/**
 * The dialog has no trigger of its own, so the change it asks for is to be closed, and onClose can
 * take the place of a handler that looks at the new value.
 */
export function ExportFormatDialog({ open, onPick, onClose }: ExportFormatDialogProps) {
  const { t } = useTranslation()
  return (
    <Dialog open={open} onOpenChange={onClose}>
      <DialogPopup className="max-w-md">
        <DialogHeader>
          <DialogTitle>{t('videoEditor.exportFormats.title')}</DialogTitle>
        </DialogHeader>
        <DialogPanel className="grid gap-2">
          <BlackParts />
          {EXPORT_FORMATS.map(({ format, icon: Icon }) => (
            <button
              key={format}
              type="button"
              className="focus-ring flex items-center gap-3 rounded-lg border p-3 text-start hover:bg-accent"
              onClick={() => onPick(format)}
            >
              <Icon aria-hidden className="size-5 shrink-0 text-muted-foreground" />
              <span className="grid grow gap-0.5">
                <span className="font-medium text-sm">
                  {t(`videoEditor.exportFormats.${format}`)}
                </span>
                <span className="text-muted-foreground text-xs">
                  {t(`videoEditor.exportFormats.${format}Hint`)}
                </span>
              </span>
              <ChevronRight aria-hidden className="size-4 shrink-0 text-muted-foreground" />
            </button>
          ))}
        </DialogPanel>
      </DialogPopup>
    </Dialog>
  )
}
