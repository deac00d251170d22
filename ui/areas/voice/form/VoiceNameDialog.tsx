import { useTranslation } from 'react-i18next'
import { LONGEST_VOICE_NAME } from '../../../../common/voice'
import { NameDialog, type NameDialogProps } from '../../../kit/overlays/NameDialog'

interface VoiceNameDialogProps extends Omit<NameDialogProps, 'labels' | 'maxLength'> {
  /** The label of the button that takes the name. */
  confirm: string
}

/** Asks how a voice is to be called. */
export function VoiceNameDialog({ confirm, ...props }: VoiceNameDialogProps) {
  const { t } = useTranslation()
  return (
    <NameDialog
      {...props}
      maxLength={LONGEST_VOICE_NAME}
      labels={{
        name: t('voice.saveVoice.nameLabel'),
        example: t('voice.clone.voiceDefaultName'),
        cancel: t('voice.saveVoice.cancel'),
        confirm,
      }}
    />
  )
}
