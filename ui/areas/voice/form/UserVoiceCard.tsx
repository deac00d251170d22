/*
 * Shows a kept voice as a choice and adds two buttons, one to rename it and one to remove it. Each
 * opens a dialog, and the caller hears of it only after the user confirms there. A single state
 * names the open dialog, so the two cannot be open together.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { UserVoice } from '../../../../common/voice'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { RenameVoiceDialog } from './RenameVoiceDialog'
import { type ChoiceProps, VoiceChoiceCard } from './VoiceChoiceCard'

interface UserVoiceCardProps extends ChoiceProps {
  voice: UserVoice
  onRename(name: string): void
  onRemove(): void
}

/** A voice that the user keeps. */
export function UserVoiceCard({ voice, onRename, onRemove, ...choice }: UserVoiceCardProps) {
  const { t } = useTranslation()
  const [dialog, setDialog] = useState<'rename' | 'remove' | null>(null)
  // Serves as `onOpenChange` too, with its argument ignored: the confirmation is opened only by
  // the button, so a change that it reports means closing.
  const close = () => setDialog(null)
  const action = {
    variant: 'ghost',
    size: 'icon-sm',
    className: 'text-muted-foreground',
    disabled: choice.disabled,
  } as const
  // A duration of 0 becomes undefined, so the card leaves the length out instead of showing zero
  // seconds.
  return (
    <VoiceChoiceCard
      name={voice.name}
      durationSeconds={voice.durationSeconds || undefined}
      previewUrl={voice.previewUrl}
      {...choice}
    >
      <Button
        {...action}
        aria-label={`${t('voice.clone.renameVoice')}: ${voice.name}`}
        title={t('voice.clone.renameVoice')}
        onClick={() => setDialog('rename')}
      >
        <Pencil />
      </Button>
      <Button
        {...action}
        aria-label={`${t('voice.clone.removeVoice')}: ${voice.name}`}
        title={t('voice.clone.removeVoice')}
        onClick={() => setDialog('remove')}
      >
        <Trash2 />
      </Button>
      <RenameVoiceDialog
        name={voice.name}
        open={dialog === 'rename'}
        onRename={onRename}
        onClose={close}
      />
      <Confirmation
        open={dialog === 'remove'}
        onOpenChange={close}
        title={t('voice.clone.removeTitle')}
        description={t('voice.clone.removeDesc', { name: voice.name })}
        cancel={t('voice.saveVoice.cancel')}
      >
        <Button
          variant="destructive"
          onClick={() => {
            // Closing comes first, as the removal may take this card away together with its state.
            close()
            onRemove()
          }}
        >
          {t('voice.clone.removeVoice')}
        </Button>
      </Confirmation>
    </VoiceChoiceCard>
  )
}
