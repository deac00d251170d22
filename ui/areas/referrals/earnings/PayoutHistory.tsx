/*
 * Lays out the payouts it is given as a table of amount, bank, status and date of request. It
 * neither sorts nor loads them. ListTable takes the rows together with a function that turns one
 * payout into a PayoutRow.
 */
import { Coins } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { Payout } from '../../../../common/referrals'
import { CutText } from '../../../kit/content/CutText'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { formatVnd } from '../../../kit/format'
import { formatDate } from '../../../kit/formatDate'
import { ListTable } from '../parts/ListTable'

export function PayoutHistory({ payouts }: { payouts: Payout[] }) {
  const { t } = useTranslation()
  // Used twice, as the heading and as the text that ListTable shows where there are no rows.
  const title = t('collaborator.commissions.payoutHistory')
  return (
    <>
      <h3 className="mt-2 font-medium text-sm">{title}</h3>
      <ListTable
        columns={[
          t('collaborator.commissions.colAmount'),
          t('collaborator.commissions.colBank'),
          t('collaborator.commissions.colStatus'),
          t('collaborator.commissions.colWhen'),
        ]}
        rows={payouts}
        empty={{ icon: <Coins />, title }}
      >
        {(payout) => <PayoutRow key={payout.id} payout={payout} />}
      </ListTable>
    </>
  )
}

/**
 * The cells must keep the order of the column labels in PayoutHistory. The status becomes the end
 * of a translation key, so each status needs its text under payoutStatus.
 */
function PayoutRow({ payout }: { payout: Payout }) {
  const { t } = useTranslation()
  // The bank's name and account can be missing. Each then counts as empty text, so that the cell
  // shows what is left around the dot and never the word "null".
  const { amountVnd, bankName, bankAccount, status, requestedAt } = payout
  return (
    <TableRow>
      <TableCell className="font-medium tabular-nums">{formatVnd(amountVnd)}</TableCell>
      <TableCell className="w-full max-w-0 text-muted-foreground">
        <CutText className="block leading-5">{`${bankName ?? ''} · ${bankAccount ?? ''}`}</CutText>
      </TableCell>
      <TableCell className="text-muted-foreground">
        {t(`collaborator.commissions.payoutStatus.${status}`)}
      </TableCell>
      <TableCell className="text-end text-muted-foreground">{formatDate(requestedAt)}</TableCell>
    </TableRow>
  )
}
