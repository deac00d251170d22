/*
 * Lists the invites that are still pending, each with its rate and a button to revoke it. It draws
 * nothing while they load or when there are none. One change object serves all rows, so during a
 * revocation every button is marked as disabled, and a single message under the list reports an
 * error.
 */
import { useQuery } from '@tanstack/react-query'
import { X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { IconAction } from '../../../kit/controls/IconAction'
import { formatRate } from '../../../kit/format'
import { invitesQuery, revokeInvite, useCollaboratorChange } from '../work/collaborators'

/** Who has been invited and has no account yet. */
export function PendingInvites() {
  const { t } = useTranslation()
  const query = useQuery(invitesQuery)
  // Stands before the early return because hooks must run in the same order in every render.
  const revocation = useCollaboratorChange(revokeInvite)
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  // Data that hasn't arrived counts as an empty list, which keeps the heading from appearing with
  // nothing under it. The error message further down doesn't depend on this list, so it can show
  // even when no invite is left.
  const pending = query.data?.invites.filter(({ status }) => status === 'pending') ?? []
  return (
    <>
      {pending.length > 0 && (
        <div className="grid gap-2">
          <h3 className="font-medium text-sm">{t('collaborator.downline.pendingInvites')}</h3>
          <ul className="max-h-60 overflow-auto rounded-xl border">
            {pending.map(({ id, email, commissionPercent }) => (
              <li
                key={id}
                className="flex items-center gap-3 border-b py-1 ps-4 pe-1 text-sm last:border-0"
              >
                <CutText className="min-w-0 flex-1">{email}</CutText>
                <span className="tabular-nums">{formatRate(commissionPercent)}%</span>
                <IconAction
                  label={t('collaborator.downline.revokeInvite')}
                  name={email}
                  aria-disabled={revocation.isPending}
                  onClick={() => revocation.mutate(id)}
                >
                  <X />
                </IconAction>
              </li>
            ))}
          </ul>
        </div>
      )}
      {revocation.error && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {revocation.error.message}
        </p>
      )}
    </>
  )
}
