import { type FormEvent, type ReactNode, useId } from 'react'
import { Button } from '../controls/Button'
import { Input } from '../controls/Input'
import { Label } from '../controls/Label'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from './Dialog'

export interface NameDialogProps {
  open: boolean
  title: string
  description?: string
  name: string
  /** In the user's language: what is asked for, an example, and what the buttons do. */
  labels: { name: string; example: string; cancel: string; confirm: string }
  maxLength: number
  saving?: boolean
  /** Why it could not be saved. */
  error?: string | null
  onNameChange(name: string): void
  /** Gets the name without the spaces around it. */
  onConfirm(name: string): void
  onClose(): void
  /** Once the dialog has faded out. */
  onClosed?(): void
  /** What else can be set, below the name. */
  children?: ReactNode
}

/** Asks how something that is saved is to be called. */
export function NameDialog(props: NameDialogProps) {
  const { name, labels, saving = false, onClose, onClosed } = props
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
          <Label htmlFor={id}>{labels.name}</Label>
          <Input
            id={id}
            value={name}
            maxLength={props.maxLength}
            placeholder={labels.example}
            readOnly={saving}
            onFocus={(event) => event.currentTarget.select()}
            onChange={(event) => props.onNameChange(event.currentTarget.value)}
          />
          {props.children}
          {props.error && (
            <p role="alert" className="text-destructive-foreground text-sm">
              {props.error}
            </p>
          )}
        </DialogPanel>
        <DialogFooter>
          <DialogClose render={<Button variant="outline" disabled={saving} />}>
            {labels.cancel}
          </DialogClose>
          <Button type="submit" form={`${id}-form`} disabled={!newName} loading={saving}>
            {labels.confirm}
          </Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}
