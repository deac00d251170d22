/*
 * Asks before a file leaves the library, but removes nothing itself. The confirming button hands
 * the id to onConfirm and closes the dialog as well, being an AlertDialogClose. With a usage of 2
 * the text gives that number and the undo keys; with 0 it gives just the name.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { AlertDialogClose } from '../../../kit/overlays/AlertDialog'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { STEP_KEYS } from '../../../timeline/UndoRedoBar'

/** What the user wants to remove. */
export interface AssetRemoval {
  id: string
  name: string
  /** How many clips go with it. */
  usage: number
}

interface RemoveAssetDialogProps {
  /** Stays while the question closes. */
  removal: AssetRemoval
  open: boolean
  /**
   * Gets no open state, so the parent has to set `open` to false itself.
   */
  onClose(): void
  onConfirm(id: string): void
}

export function RemoveAssetDialog({ removal, open, onClose, onConfirm }: RemoveAssetDialogProps) {
  const { t } = useTranslation()
  const { id, name, usage } = removal
  return (
    <Confirmation
      open={open}
      onOpenChange={onClose}
      title={t('videoEditor.media.removeTitle')}
      description={
        usage > 0
          ? t('videoEditor.media.removeUsed', { name, num: usage, undo: STEP_KEYS.undo })
          : t('videoEditor.media.removeUnused', { name })
      }
      cancel={t('videoEditor.media.removeCancel')}
    >
      <AlertDialogClose render={<Button variant="destructive" />} onClick={() => onConfirm(id)}>
        {t('videoEditor.media.remove')}
      </AlertDialogClose>
    </Confirmation>
  )
}
