import type { ReactNode } from 'react'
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
  /** The label of the button that leaves everything as it is. */
  cancel: string
  /** The button that goes ahead; `destructive` when it deletes or resets. */
  children: ReactNode
}

/** Asks before something that can't be undone. */
export const Confirmation = (props: ConfirmationProps) => (
  <AlertDialog open={props.open} onOpenChange={props.onOpenChange}>
    <AlertDialogPopup>
      <AlertDialogHeader>
        <AlertDialogTitle>{props.title}</AlertDialogTitle>
        <AlertDialogDescription>{props.description}</AlertDialogDescription>
      </AlertDialogHeader>
      <AlertDialogFooter>
        <AlertDialogClose render={<Button variant="outline" />}>{props.cancel}</AlertDialogClose>
        {props.children}
      </AlertDialogFooter>
    </AlertDialogPopup>
  </AlertDialog>
)
