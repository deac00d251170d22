import { useTranslation } from 'react-i18next'
import { VoiceNameDialog } from './VoiceNameDialog'

interface SaveVoiceDialogProps {
  open: boolean
  name: string
  saving: boolean
  /** Why it could not be saved. */
  error: string | null
  onNameChange(name: string): void
  onSave(): void
  onCancel(): void
}

/** Keeps a voice that was designed, to read other texts with it. */
export function SaveVoiceDialog({ onSave, onCancel, ...props }: SaveVoiceDialogProps) {
  const { t } = useTranslation()
  return (
    <VoiceNameDialog
      {...props}
      title={t('voice.saveVoice.title')}
      description={t('voice.saveVoice.subtitle')}
      confirm={t('voice.saveVoice.confirm')}
      onConfirm={onSave}
      onClose={onCancel}
    />
  )
}
