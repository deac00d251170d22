/*
 * Asks for a new name for a kept voice, starting from the present one, and closes at once without
 * waiting for the rename.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { VoiceNameDialog } from './VoiceNameDialog'

interface RenameVoiceDialogProps {
  /** The present one. */
  name: string
  open: boolean
  onRename(name: string): void
  onClose(): void
}

export function RenameVoiceDialog({ name, open, onRename, onClose }: RenameVoiceDialogProps) {
  const { t } = useTranslation()
  // Null means untouched. An emptied field is '' and stays empty, since ?? does not replace ''.
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <VoiceNameDialog
      open={open}
      title={t('voice.clone.renameVoice')}
      name={typed ?? name}
      confirm={t('voice.clone.renameConfirm')}
      onNameChange={setTyped}
      onConfirm={(newName) => {
        onRename(newName)
        onClose()
      }}
      onClose={onClose}
      onClosed={() => setTyped(null)}
    />
  )
}
