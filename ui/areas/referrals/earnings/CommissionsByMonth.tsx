/*
 * Shows commissions for a chosen month, first as five sums and then entry by entry. The outer
 * component holds the month and the inner one queries by it, so the switcher stays in reach while
 * a month loads or after it has failed. The sums and the entries come from the same answer.
 */
import { useQuery } from '@tanstack/react-query'
import { Coins } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { currentMonth, type MonthKey } from '../../../../common/months'
import type { CommissionEntry } from '../../../../common/referrals'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { formatRate, formatVnd } from '../../../kit/format'
import { formatDate } from '../../../kit/formatDate'
import { Figures } from '../parts/Figures'
import { ListTable } from '../parts/ListTable'
import { MonthSwitcher } from '../parts/MonthSwitcher'
import { commissionsQuery } from '../work/collaborators'

export function CommissionsByMonth() {
  const { t } = useTranslation()
  // The starting month is taken once, on mounting: a view left open past the end of the month
  // stays on the old one until the user switches.
  const [month, setMonth] = useState<MonthKey | null>(currentMonth)
  const title = t('collaborator.commissions.byMonth')
  return (
    <>
      <div className="mt-2 flex flex-wrap items-center justify-between gap-2">
        <h3 className="font-medium text-sm">{title}</h3>
        <MonthSwitcher name={title} month={month} onChange={setMonth} />
      </div>
      <Commissions month={month} />
    </>
  )
}

function Commissions({ month }: { month: MonthKey | null }) {
  const { t } = useTranslation()
  const query = useQuery(commissionsQuery(month))
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  // Until the data arrives both are undefined and are passed on as such, which keeps "not known
  // yet" apart from a sum of 0 and from an empty list.
  const { summary, entries } = query.data ?? {}
  // Compares with undefined instead of testing for a falsy value, so that a sum of 0 is still
  // formatted as an amount.
  const figure = (
    name: 'total' | 'available' | 'requested' | 'approved' | 'paid',
    vnd?: number,
  ) => ({
    label: t(`collaborator.commissions.${name}`),
    value: vnd === undefined ? undefined : formatVnd(vnd),
  })
  // Adds up every field of `summary`, so each one must be an amount and none may already contain
  // another: 100,000 + 50,000 + 0 + 200,000 gives 350,000. Without a summary the total stays
  // undefined.
  const total = summary && Object.values(summary).reduce((sum, amount) => sum + amount, 0)
  return (
    <>
      <Figures
        figures={[
          figure('total', total),
          figure('available', summary?.availableVnd),
          figure('requested', summary?.requestedVnd),
          figure('approved', summary?.approvedVnd),
          figure('paid', summary?.paidVnd),
        ]}
      />
      <ListTable
        columns={[
          t('collaborator.commissions.colSource'),
          t('collaborator.commissions.colRate'),
          t('collaborator.commissions.colAmount'),
          t('collaborator.commissions.colWhen'),
        ]}
        rows={entries}
        empty={{ icon: <Coins />, title: t('collaborator.commissions.empty') }}
      >
        {(entry) => <CommissionRow key={entry.id} entry={entry} />}
      </ListTable>
    </>
  )
}

/**
 * The rate shown is the one stored with the entry, not the one in the user's profile. Depth 0 is
 * the user's own sale; for any other depth the number goes into the text. The four cells follow
 * the order of the columns above.
 */
function CommissionRow({ entry }: { entry: CommissionEntry }) {
  const { t } = useTranslation()
  const { planName, depth, ratePercent, commissionVnd, createdAt } = entry
  return (
    <TableRow>
      <TableCell>
        <span className="font-medium">{planName}</span>
        <span className="text-muted-foreground">
          {' · '}
          {depth === 0
            ? t('collaborator.commissions.ownSale')
            : t('collaborator.commissions.downlineSale', { depth })}
        </span>
      </TableCell>
      <TableCell className="tabular-nums">{formatRate(ratePercent)}%</TableCell>
      <TableCell className="font-medium tabular-nums">{formatVnd(commissionVnd)}</TableCell>
      <TableCell className="text-end text-muted-foreground">{formatDate(createdAt)}</TableCell>
    </TableRow>
  )
}
