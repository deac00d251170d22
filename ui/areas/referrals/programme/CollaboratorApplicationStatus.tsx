/*
 * Shows one collaborator application as a bordered row: an icon picked by its status, the
 * translated status, the date it was sent and the admin's note. It keeps no state and loads
 * nothing; the row depends on the `application` passed in.
 */
import { CircleCheck, CircleX, Clock } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CollaboratorApplication } from '../../../../common/referrals'
import { formatDate } from '../../../kit/formatDate'

/**
 * Indexed by `application.status`, so a new status needs an icon here as well as a text under
 * `collaborator.apply.status`.
 */
const ICONS = {
  pending: <Clock className="text-muted-foreground" />,
  approved: <CircleCheck className="text-success" />,
  rejected: <CircleX className="text-destructive" />,
}

export function CollaboratorApplicationStatus({
  application,
}: {
  application: CollaboratorApplication
}) {
  const { t } = useTranslation()
  // A null or empty `adminNote` leaves its paragraph out; line breaks in a longer note are kept.
  const { status, createdAt, adminNote } = application
  return (
    <div className="flex gap-3 rounded-xl border px-4 py-3 text-sm [&_svg]:size-5 [&_svg]:shrink-0">
      {ICONS[status]}
      <div className="grid gap-1">
        <p className="font-medium">{t(`collaborator.apply.status.${status}`)}</p>
        <p className="text-muted-foreground">
          {t('collaborator.apply.submittedAt', { when: formatDate(createdAt) })}
        </p>
        {adminNote && (
          <p className="wrap-anywhere whitespace-pre-line text-muted-foreground">{adminNote}</p>
        )}
      </div>
    </div>
  )
}
