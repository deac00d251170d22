/*
 * Runs one payouts query for two places, the amount that can be withdrawn at the top and the
 * withdrawal history at the bottom. The commissions by month stand between them and get nothing
 * from it. When the query fails, the failure takes the place of the amount and the history goes
 * away, while the months stay.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { formatVnd } from '../../../kit/format'
import { Figure } from '../parts/Figures'
import { payoutsQuery } from '../work/collaborators'
import { CommissionsByMonth } from './CommissionsByMonth'
import { PayoutHistory } from './PayoutHistory'
import { PayoutRequest } from './PayoutRequest'

/** What the user can withdraw, what they earned month by month, and what they have withdrawn. */
export function CommissionsSection() {
  const { t } = useTranslation()
  const query = useQuery(payoutsQuery)
  // Kept here and not in PayoutRequest, so that typed details outlast that component when it goes
  // away, as it does when the query fails.
  const [bank, setBank] = useState({ bankName: '', bankAccount: '', bankHolder: '' })
  const { payouts = [], availableVnd } = query.data ?? {}
  // Zero is a known amount: it shows as a figure without the request button, while undefined
  // leaves the figure loading.
  const isKnown = availableVnd !== undefined
  return (
    <>
      {query.isError ? (
        <LoadFailure query={query}>{query.error.message}</LoadFailure>
      ) : (
        <div className="flex flex-wrap items-center justify-between gap-3 rounded-xl border px-4 py-3">
          <Figure
            label={t('collaborator.commissions.available')}
            value={isKnown ? formatVnd(availableVnd) : undefined}
          />
          {isKnown && availableVnd > 0 && (
            <PayoutRequest availableVnd={availableVnd} bank={bank} onBankChange={setBank} />
          )}
        </div>
      )}
      <CommissionsByMonth />
      {!query.isError && payouts.length > 0 && <PayoutHistory payouts={payouts} />}
    </>
  )
}
