import { type ReactNode, type RefObject, useRef } from 'react'
import { Button } from '../controls/Button'
import {
  AlertDialog,
  AlertDialogClose,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogPopup,
  AlertDialogTitle,
} from './AlertDialog'

interface ConfirmationProps {
  open: boolean
  onOpenChange(open: boolean): void
  title: string
  description: string
  /** Names what it is about. */
  subject?: string | null
  /** The label of the button that leaves everything as it is. */
  cancel: string
  /** That button is the likelier answer. */
  prefersCancel?: boolean
  /** Where the keyboard goes on if what has asked is gone. */
  finalFocus?: RefObject<HTMLElement | null>
  /** The button that goes ahead; `destructive` when it deletes or resets. */
  children: ReactNode
}

/** Asks before something that can't be undone. */
export function Confirmation({ prefersCancel = false, ...props }: ConfirmationProps) {
  const cancelButton = useRef<HTMLButtonElement>(null)
  const cancel = (
    <AlertDialogClose
      ref={cancelButton}
      render={<Button variant={prefersCancel ? 'default' : 'outline'} />}
    >
      {props.cancel}
    </AlertDialogClose>
  )
  return (
    <AlertDialog open={props.open} onOpenChange={props.onOpenChange}>
      <AlertDialogPopup
        initialFocus={prefersCancel ? cancelButton : undefined}
        finalFocus={props.finalFocus}
      >
        <AlertDialogHeader>
          <AlertDialogTitle>{props.title}</AlertDialogTitle>
          <AlertDialogDescription>{props.description}</AlertDialogDescription>
          {props.subject && (
            <code className="mt-1 truncate rounded-lg border bg-muted px-3 py-2 text-sm">
              {props.subject}
            </code>
          )}
        </AlertDialogHeader>
        <AlertDialogFooter>
          {!prefersCancel && cancel}
          {props.children}
          {prefersCancel && cancel}
        </AlertDialogFooter>
      </AlertDialogPopup>
    </AlertDialog>
  )
}
