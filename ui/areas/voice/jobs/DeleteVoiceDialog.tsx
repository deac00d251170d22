import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'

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
    <Confirmation
      open={fileName !== null}
      onOpenChange={onCancel}
      title={t('explorer.delete.title')}
      description={t('explorer.delete.message')}
      subject={shown}
      cancel={t('explorer.delete.cancel')}
    >
      <Button variant="destructive" onClick={onConfirm}>
        {t('explorer.delete.confirm')}
      </Button>
    </Confirmation>
  )
}
