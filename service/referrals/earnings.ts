import { Hono } from 'hono'
import {
  bankDetails,
  type CommissionEntry,
  type Commissions,
  type Payout,
  type Payouts,
} from '../../common/referrals'
import { bodyOf } from '../body'
import { asNow, type SignedIn } from '../session'
import { inMonth } from './referrals'
import { refuse } from './refuse'

/** What a collaborator got of one sale, in their network or their own. */
export interface Commission extends CommissionEntry {
  sellerId: string
  /** The withdrawal that took it last; null while none has. */
  payoutId: string | null
}

interface KeptPayout extends Payout {
  /** For whoever transfers the money. */
  bankHolder: string
}

export interface EarningsState {
  /** The latest ones first, as are the payouts. */
  commissions: Commission[]
  payouts: KeptPayout[]
}

export const sumOf = (commissions: Commission[]) =>
  commissions.reduce((sum, { commissionVnd }) => sum + commissionVnd, 0)

/** Every amount is told from the commissions themselves, so that no đồng counts twice. */
function inState({ payouts }: EarningsState, wanted: 'available' | Payout['status']) {
  const statusOf = new Map(payouts.map(({ id, status }) => [id, status]))
  return ({ payoutId }: Commission) => {
    const status = payoutId === null ? undefined : statusOf.get(payoutId)
    // What was rejected can be withdrawn again.
    return (status === undefined || status === 'rejected' ? 'available' : status) === wanted
  }
}

/** What collaborators have earned, and how they get it. */
export const earnings = new Hono<SignedIn<EarningsState>>()
  .get('/me/commissions', (c) => {
    const { account } = c.var
    const entries = account.commissions.filter(inMonth(c.req.query('month')))
    const sum = (wanted: Parameters<typeof inState>[1]) =>
      sumOf(entries.filter(inState(account, wanted)))
    return c.json<Commissions>({
      summary: {
        availableVnd: sum('available'),
        requestedVnd: sum('requested'),
        approvedVnd: sum('approved'),
        paidVnd: sum('paid'),
      },
      entries,
    })
  })
  .get('/me/payouts', (c) => {
    const { account } = c.var
    const available = account.commissions.filter(inState(account, 'available'))
    return c.json<Payouts>({ payouts: account.payouts, availableVnd: sumOf(available) })
  })
  .post('/me/payouts', async (c) => {
    const bank = await bodyOf(c, bankDetails)
    const { account } = c.var
    const isAvailable = inState(account, 'available')
    const amountVnd = sumOf(account.commissions.filter(isAvailable))
    if (amountVnd === 0) return refuse(c, 'nothingLeft')
    c.var.ifNotKept(asNow(account, 'commissions', 'payouts'))
    const id = crypto.randomUUID()
    account.commissions = account.commissions.map((commission) =>
      isAvailable(commission) ? { ...commission, payoutId: id } : commission,
    )
    const requestedAt = new Date().toISOString()
    account.payouts = [
      { id, amountVnd, ...bank, status: 'requested', requestedAt },
      ...account.payouts,
    ]
    return c.json({})
  })
