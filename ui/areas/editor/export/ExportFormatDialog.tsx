import { ChevronRight, TriangleAlert } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'
import type { ExportFormat } from '../../../../common/editor'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { focusFirstControl } from '../../../kit/focusFirstControl'
import {
  Dialog,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { useWork } from '../../../project/work'
import { formatClockTime } from '../../../timeline/times'
import { blackEndSec, endMusic } from '../document/sounds'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { EXPORT_FORMATS } from './exportFormats'

interface ExportFormatDialogProps {
  open: boolean
  onPick(format: ExportFormat): void
  onClose(): void
}

export function ExportFormatDialog({ open, onPick, onClose }: ExportFormatDialogProps) {
  const { t } = useTranslation()
  return (
    <Dialog open={open} onOpenChange={onClose}>
      <DialogPopup className="max-w-md">
        <DialogHeader>
          <DialogTitle>{t('videoEditor.exportFormats.title')}</DialogTitle>
        </DialogHeader>
        <DialogPanel className="grid gap-2">
          <BlackEnd />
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

/** Less is seen by nobody. */
const SEEN_SEC = 0.5

/** A song goes on for minutes after the last picture, and nobody sees that before they post the video. */
function BlackEnd() {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const length = useEditorDocument(blackEndSec)
  const isMusic = useEditorDocument((document) => blackEndSec(endMusic(document)) < length)
  if (length < SEEN_SEC) return null
  function cut({ currentTarget }: MouseEvent) {
    const dialog = currentTarget.closest('[role=dialog]')
    actions.edit(endMusic)
    setTimeout(() => focusFirstControl(dialog)) // this button has gone
  }
  return (
    <Alert variant="warning">
      <TriangleAlert />
      <AlertDescription className="items-start text-foreground">
        {t('videoEditor.blackEnd.told', { length: formatClockTime(length) })}
        {isMusic ? (
          <Button size="sm" variant="outline" onClick={cut}>
            {t('videoEditor.blackEnd.cut')}
          </Button>
        ) : (
          <span>{t('videoEditor.blackEnd.add')}</span>
        )}
      </AlertDescription>
    </Alert>
  )
}
