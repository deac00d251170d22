/*
 * Loads the user's application and offers the dialog, or shows the status of what was sent. A
 * rejected application that may be sent again brings the button back, with the admin's note if
 * there is one.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { applicationQuery } from '../work/collaborators'
import { ApplicationDialog } from './ApplicationDialog'
import { CollaboratorApplicationStatus } from './CollaboratorApplicationStatus'

/** The way into the programme, or what has become of it. */
export function CollaboratorApplicationSection() {
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  const query = useQuery(applicationQuery)
  // Both are undefined before the data arrives, which would look like no application at all. That
  // is why the button also waits for query.data.
  const { application, canApply } = query.data ?? {}
  // True also for an application that is still pending, as long as the user can't apply again.
  // Rejected with canApply true counts as open: the button shows instead of the status.
  const isDecided = application && !canApply
  return (
    <Section
      title={t('collaborator.apply.title')}
      description={t('collaborator.apply.desc')}
      action={
        query.data &&
        !isDecided && <Button onClick={() => setOpen(true)}>{t('collaborator.apply.open')}</Button>
      }
    >
      {query.isError && <LoadFailure query={query}>{query.error.message}</LoadFailure>}
      {isDecided && <CollaboratorApplicationStatus application={application} />}
      {canApply && application?.status === 'rejected' && application.adminNote && (
        <p className="whitespace-pre-line rounded-xl border bg-muted px-4 py-3 text-sm">
          {application.adminNote}
        </p>
      )}
      <ApplicationDialog open={isOpen} onOpenChange={setOpen} />
    </Section>
  )
}
