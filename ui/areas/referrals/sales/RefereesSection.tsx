/*
 * Lists the people who joined through the user's link, with how many there are and how many bought
 * something. One query feeds both the summary in the section's header and the table; if it fails,
 * a failure notice that is given the query takes the table's place. Each user passes through
 * `RefereeRow`, which leaves the purchase column to `PurchaseBadge`.
 */
import { useQuery } from '@tanstack/react-query'
import { UserPlus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { Referee } from '../../../../common/referrals'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section } from '../../../kit/content/Section'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { Badge } from '../../../kit/controls/Badge'
import { formatDate } from '../../../kit/formatDate'
import { ListTable } from '../parts/ListTable'
import { Person } from '../parts/Person'
import { refereesQuery } from '../work/referrals'

/** Who has signed up through the user's link. */
export function RefereesSection() {
  const { t } = useTranslation()
  const query = useQuery(refereesQuery)
  // Until the first answer all three are undefined: the summary stays out, and the table gets
  // undefined rows, which can be told from an empty list. A failed refetch keeps the older data,
  // so the summary also checks `isError`.
  const { users, total, purchased } = query.data ?? {}
  return (
    <Section
      title={t('referralsScreen.referees.title')}
      description={t('referralsScreen.referees.desc')}
      action={
        users &&
        !query.isError && (
          <p className="shrink-0 text-muted-foreground text-sm tabular-nums">
            {t('referralsScreen.referees.summary', { total, purchased })}
          </p>
        )
      }
    >
      {query.isError ? (
        <LoadFailure query={query}>{query.error.message}</LoadFailure>
      ) : (
        <ListTable
          columns={[
            t('referralsScreen.referees.colUser'),
            t('referralsScreen.referees.colJoined'),
            t('referralsScreen.referees.colPlan'),
          ]}
          rows={users}
          empty={{ icon: <UserPlus />, title: t('referralsScreen.referees.empty') }}
        >
          {(user) => <RefereeRow key={user.userId} item={user} />}
        </ListTable>
      )}
    </Section>
  )
}

/**
 * The first cell's zero maximum with full width lets it take the space left over without a long
 * name widening the table.
 */
const RefereeRow = ({ item }: { item: Referee }) => (
  <TableRow>
    <TableCell className="max-w-0 w-full">
      <Person {...item} />
    </TableCell>
    <TableCell className="text-muted-foreground">{formatDate(item.joinedAt)}</TableCell>
    <TableCell className="text-end">
      <PurchaseBadge {...item} />
    </TableCell>
  </TableRow>
)

/**
 * With 3 purchases and a last plan "Premium" the badge reads "Premium · " and the text for 3
 * times; with 1 it is just the plan. Zero purchases give the grey badge, whatever the plan name.
 */
function PurchaseBadge({ purchases, lastPlanName }: Referee) {
  const { t } = useTranslation()
  if (purchases === 0) {
    return <Badge variant="secondary">{t('referralsScreen.referees.notBought')}</Badge>
  }
  return (
    <Badge variant="success">
      {lastPlanName ?? t('referralsScreen.referees.bought')}
      {purchases > 1 && ` · ${t('referralsScreen.referees.times', { count: purchases })}`}
    </Badge>
  )
}
