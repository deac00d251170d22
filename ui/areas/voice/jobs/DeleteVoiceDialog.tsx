import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import {
  AlertDialog,
  AlertDialogClose,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogPopup,
  AlertDialogTitle,
} from '../../../kit/overlays/AlertDialog'

interface DeleteVoiceDialogProps {
  /** Null while there is nothing to delete. */
  fileName: string | null
  onConfirm(): void
  onCancel(): void
}

export function DeleteVoiceDialog({ fileName, onConfirm, onCancel }: DeleteVoiceDialogProps) {
  const { t } = useTranslation()
  // Stays while the dialog fades out.
  const [shown, setShown] = useState(fileName)
  if (fileName !== null && fileName !== shown) setShown(fileName)
  return (
    <AlertDialog open={fileName !== null} onOpenChange={onCancel}>
      <AlertDialogPopup>
        <AlertDialogHeader>
          <AlertDialogTitle>{t('explorer.delete.title')}</AlertDialogTitle>
          <AlertDialogDescription>{t('explorer.delete.message')}</AlertDialogDescription>
          <code className="mt-1 truncate rounded-lg border bg-muted px-3 py-2 text-sm">
            {shown}
          </code>
        </AlertDialogHeader>
        <AlertDialogFooter>
          <AlertDialogClose render={<Button variant="outline" />}>
            {t('explorer.delete.cancel')}
          </AlertDialogClose>
          <Button variant="destructive" onClick={onConfirm}>
            {t('explorer.delete.confirm')}
          </Button>
        </AlertDialogFooter>
      </AlertDialogPopup>
    </AlertDialog>
  )
}
