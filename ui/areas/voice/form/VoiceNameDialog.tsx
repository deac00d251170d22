import { type FormEvent, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { LONGEST_VOICE_NAME } from '../../../../common/voice'
import { Button } from '../../../kit/controls/Button'
import { Input } from '../../../kit/controls/Input'
import { Label } from '../../../kit/controls/Label'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'

interface VoiceNameDialogProps {
  open: boolean
  title: string
  description?: string
  name: string
  /** The label of the button that takes the name. */
  confirm: string
  saving?: boolean
  error?: string | null
  onNameChange(name: string): void
  /** Gets the name without the spaces around it. */
  onConfirm(name: string): void
  onClose(): void
  /** Once the dialog has faded out. */
  onClosed?(): void
}

/** Asks how a voice is to be called. */
export function VoiceNameDialog(props: VoiceNameDialogProps) {
  const { name, saving = false, onClose, onClosed } = props
  const { t } = useTranslation()
  const id = useId()
  const newName = name.trim()
  const confirm = (event: FormEvent) => {
    event.preventDefault()
    if (newName && !saving) props.onConfirm(newName)
  }
  return (
    <Dialog
      open={props.open}
      onOpenChange={() => !saving && onClose()}
      onOpenChangeComplete={(isOpen) => !isOpen && onClosed?.()}
    >
      <DialogPopup className="max-w-md">
        <DialogHeader>
          <DialogTitle>{props.title}</DialogTitle>
          {props.description && <DialogDescription>{props.description}</DialogDescription>}
        </DialogHeader>
        <DialogPanel render={<form id={`${id}-form`} onSubmit={confirm} />} className="grid gap-2">
          <Label htmlFor={id}>{t('voice.saveVoice.nameLabel')}</Label>
          <Input
            id={id}
            value={name}
            maxLength={LONGEST_VOICE_NAME}
            placeholder={t('voice.clone.voiceDefaultName')}
            disabled={saving}
            onFocus={(event) => event.currentTarget.select()}
            onChange={(event) => props.onNameChange(event.currentTarget.value)}
          />
          {props.error && (
            <p role="alert" className="text-destructive-foreground text-sm">
              {props.error}
            </p>
          )}
        </DialogPanel>
        <DialogFooter>
          <DialogClose render={<Button variant="outline" disabled={saving} />}>
            {t('voice.saveVoice.cancel')}
          </DialogClose>
          <Button type="submit" form={`${id}-form`} disabled={!newName} loading={saving}>
            {props.confirm}
          </Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}
