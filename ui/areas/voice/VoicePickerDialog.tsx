/*
 * Frames the list of voices in a dialog that its parent opens and closes. The list hands over the
 * chosen paths, which go on to the parent before the dialog asks to be closed.
 */
import { useTranslation } from 'react-i18next'
import {
  Dialog,
  DialogDescription,
  DialogHeader,
  DialogPopup,
  DialogTitle,
} from '../../kit/overlays/Dialog'
import { VoicePickerList } from './picker/VoicePickerList'

interface VoicePickerDialogProps {
  open: boolean
  onOpenChange(open: boolean): void
  /** Gets the paths of the chosen voices. */
  onAdd(paths: string[]): void
}

/** The finished voices of the open project. */
export function VoicePickerDialog({ open, onOpenChange, onAdd }: VoicePickerDialogProps) {
  const { t } = useTranslation()
  // Wraps the parent's onAdd so that adding also closes the dialog; closing it in another way
  // reaches onOpenChange alone and adds nothing.
  const add = (paths: string[]) => {
    onAdd(paths)
    onOpenChange(false)
  }
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPopup className="max-w-md sm:max-h-[80dvh]">
        <DialogHeader>
          <DialogTitle>{t('voicePicker.title')}</DialogTitle>
          <DialogDescription>{t('voicePicker.description')}</DialogDescription>
        </DialogHeader>
        <VoicePickerList onAdd={add} />
      </DialogPopup>
    </Dialog>
  )
}
