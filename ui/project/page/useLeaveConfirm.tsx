/*
 * Gives a page a function that asks whether to leave the project, and the dialog it opens. The
 * caller must render the dialog, or asking shows nothing.
 */
import { useNavigate } from '@tanstack/react-router'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { logInfo } from '../../client/logging'
import { Button } from '../../kit/controls/Button'
import { Confirmation } from '../../kit/overlays/Confirmation'

/** Asks before the way back to the list of projects, which closes this one. */
export function useLeaveConfirm(projectId: string): { ask(): void; dialog: ReactNode } {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [isAsking, setAsking] = useState(false)
  // The one path that navigates; closing the dialog any other way just resets isAsking, and the
  // project stays open.
  const leave = () => {
    logInfo(`[project-route] back ${projectId}`)
    setAsking(false)
    navigate({ to: '/projects' })
  }
  return {
    // Only opens the dialog, so it can be given straight to a button.
    ask: () => setAsking(true),
    dialog: (
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={t('projects.leaveConfirmTitle')}
        description={t('projects.leaveConfirmMessage')}
        cancel={t('projects.leaveConfirmCancel')}
        prefersCancel
      >
        <Button variant="outline" onClick={leave}>
          {t('projects.leaveConfirmAction')}
        </Button>
      </Confirmation>
    ),
  }
}
