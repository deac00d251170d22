/*
 * Shows what was bought through the user's link in one month or over all time: counts for three
 * plans, then a table of the sales. `SalesSection` holds the chosen month and passes it to
 * `MonthSwitcher`, which changes it, and to `Sales`, which queries by it. Each month is a separate
 * cache entry, so going back to one can show its earlier answer at once.
 */
import { useQuery } from '@tanstack/react-query'
import { ShoppingCart } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { currentMonth, type MonthKey } from '../../../../common/months'
import type { Conversion } from '../../../../common/referrals'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section } from '../../../kit/content/Section'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { formatCount, formatVnd } from '../../../kit/format'
import { formatDate } from '../../../kit/formatDate'
import { Figures } from '../parts/Figures'
import { ListTable } from '../parts/ListTable'
import { MonthSwitcher } from '../parts/MonthSwitcher'
import { referralConversionsQuery } from '../work/referrals'

/** What was sold through the user's link. */
export function SalesSection() {
  const { t } = useTranslation()
  // The function itself is passed, so React calls it for the initial state and not at each render.
  // Null stands for all time.
  const [month, setMonth] = useState<MonthKey | null>(currentMonth)
  const title = t('account.referral.purchasesTitle')
  return (
    <Section
      title={title}
      description={t('referralsScreen.salesDesc')}
      action={<MonthSwitcher name={title} month={month} onChange={setMonth} />}
    >
      <Sales month={month} />
    </Section>
  )
}

/**
 * A component below the section's header, so that a month that fails to load replaces the contents
 * alone and the switcher stays there to pick another.
 */
function Sales({ month }: { month: MonthKey | null }) {
  const { t } = useTranslation()
  const query = useQuery(referralConversionsQuery(month))
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  const { base, standard, premium, conversions } = query.data ?? {}
  // Keeps a missing count apart from zero: 0 is formatted and shown, while undefined, before the
  // answer is in, is handed on as undefined.
  const count = (value?: number) => (value === undefined ? undefined : formatCount(value))
  return (
    <>
      <Figures
        figures={[
          { label: 'Base', value: count(base) },
          { label: 'Standard', value: count(standard) },
          { label: 'Premium', value: count(premium) },
        ]}
      />
      <ListTable
        columns={[
          t('account.referral.colPlan'),
          t('account.referral.colAmount'),
          t('account.referral.colWhen'),
        ]}
        rows={conversions}
        empty={{
          icon: <ShoppingCart />,
          title: t(`account.referral.${month === null ? 'emptyAll' : 'empty'}`),
        }}
      >
        {(sale) => <ReferralSaleRow key={sale.orderId} item={sale} />}
      </ListTable>
    </>
  )
}

/**
 * A sale without a `period` shows the plan name alone; "yearly" adds the text for a year, and
 * another period the one for a month.
 */
function ReferralSaleRow({ item }: { item: Conversion }) {
  const { t } = useTranslation()
  const { planName, period, amountVnd, createdAt } = item
  return (
    <TableRow>
      <TableCell className="font-medium">
        {planName}
        {period && ` · ${t(`account.referral.${period === 'yearly' ? 'year' : 'month'}`)}`}
      </TableCell>
      <TableCell className="tabular-nums">{formatVnd(amountVnd)}</TableCell>
      <TableCell className="text-end text-muted-foreground">{formatDate(createdAt)}</TableCell>
    </TableRow>
  )
}
