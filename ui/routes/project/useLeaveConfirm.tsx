/*
 * Keeps whether the question is open, and returns a function that opens it together with the
 * dialog itself. The caller has to render `dialog`, or `ask` has no visible effect.
 */
import { useNavigate } from '@tanstack/react-router'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { logInfo } from '../../app/client/logging'
import { Button } from '../../kit/controls/Button'
import {
  AlertDialog,
  AlertDialogClose,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogPopup,
  AlertDialogTitle,
} from '../../kit/overlays/AlertDialog'

/** Asks before the way back to the list of projects, which closes this one. */
export function useLeaveConfirm(projectId: string): { ask(): void; dialog: ReactNode } {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [isAsking, setAsking] = useState(false)
  // Runs when the user confirms. The question is closed before navigating, so it does not stay
  // open should the component remain mounted.
  const leave = () => {
    // The project's id is needed for this log entry alone; the navigation goes to the list without
    // it.
    logInfo(`[project-route] back ${projectId}`)
    setAsking(false)
    navigate({ to: '/projects' })
  }
  return {
    // Cancelling needs no handler here: the dialog reports it through `onOpenChange`, which sets
    // the same state.
    ask: () => setAsking(true),
    dialog: (
      <AlertDialog open={isAsking} onOpenChange={setAsking}>
        <AlertDialogPopup>
          <AlertDialogHeader>
            <AlertDialogTitle>{t('projects.leaveConfirmTitle')}</AlertDialogTitle>
            <AlertDialogDescription>{t('projects.leaveConfirmMessage')}</AlertDialogDescription>
          </AlertDialogHeader>
          <AlertDialogFooter>
            <Button variant="outline" onClick={leave}>
              {t('projects.leaveConfirmAction')}
            </Button>
            <AlertDialogClose render={<Button />}>
              {t('projects.leaveConfirmCancel')}
            </AlertDialogClose>
          </AlertDialogFooter>
        </AlertDialogPopup>
      </AlertDialog>
    ),
  }
}
