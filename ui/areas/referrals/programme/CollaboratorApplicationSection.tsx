import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Skeleton } from '../../../kit/content/Skeleton'
import { Button } from '../../../kit/controls/Button'
import { applicationQuery } from '../work/collaborators'
import { ApplicationDialog } from './ApplicationDialog'
import { CollaboratorApplicationStatus } from './CollaboratorApplicationStatus'

/** The way into the programme, or what has become of it. */
export function CollaboratorApplicationSection() {
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  const query = useQuery(applicationQuery)
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  if (!query.data) return <Skeleton aria-busy className="h-8 w-40" />
  const { application, canApply } = query.data
  if (application && !canApply) return <CollaboratorApplicationStatus application={application} />
  return (
    <>
      {application?.status === 'rejected' && application.adminNote && (
        <p className="whitespace-pre-line rounded-xl border bg-muted px-4 py-3 text-sm">
          {application.adminNote}
        </p>
      )}
      <Button className="justify-self-start" onClick={() => setOpen(true)}>
        {t('collaborator.apply.open')}
      </Button>
      <ApplicationDialog open={isOpen} onOpenChange={setOpen} />
    </>
  )
}
