/*
 * Builds a small network of sellers with two months of sales, from which commissions and payouts
 * follow. People are linked first, then the sales are made from the oldest to the newest, because
 * each is put in front of the earlier ones. A payout's amount is given by hand and has to equal
 * the commissions that carry its id.
 */
import { currentMonth, type MonthKey, shiftMonth } from '../../common/months'
import type { Payout } from '../../common/referrals'
import { type Account, emptyState, newAccount } from '../state'
import { createNetwork, type Membership } from './network'
import type { Sale } from './referrals'

const person = (name: string, account: Partial<Account> = {}): Account => ({
  ...newAccount(name, `${name.toLowerCase()}@example.com`),
  ...account,
})

const below = (parent: Account | null, commissionPercent: number) => ({
  membership: {
    parentId: parent?.user.id ?? null,
    commissionPercent,
    status: 'active',
    joinedAt: new Date().toISOString(),
  } satisfies Membership,
})

/**
 * For tests and the gallery: Lan, or whoever is given, sells, with Minh below her and Hoa below him. She was paid for last
 * month, waits for 90.000 ₫, and can withdraw 1.236.000 ₫.
 */
export function sampleNetwork(lan = person('Lan')) {
  // Changes the given account itself, so that a caller who passed one sees the network on it.
  Object.assign(lan, {
    referralCode: 'lan-shop',
    shopUrl: 'https://shop.example.com/',
    ...below(null, 30),
    sales: [],
    invites: [],
    commissions: [],
    payouts: [],
  })
  const minh = person('Minh', { referrerId: lan.user.id, ...below(lan, 12) })
  const hoa = person('Hoa', { referrerId: minh.user.id, ...below(minh, 8) })
  const an = person('An', { referrerId: lan.user.id })
  const state = { ...emptyState(), accounts: [lan, minh, hoa, an] }
  // Needs the finished list of accounts, in which the parents are found.
  const { parentOf } = createNetwork(state)

  /** Each collaborator above the buyer gets what their rate is higher than the one below. */
  function sell(
    seller: Account,
    month: MonthKey,
    sale: Pick<Sale, 'plan' | 'amountVnd' | 'period'>,
    payoutId: string | null = null,
  ) {
    const { plan, amountVnd } = sale
    const planName = plan[0]?.toUpperCase() + plan.slice(1)
    const made = { planName, createdAt: `${month}-01T12:00:00` }
    const orderId = crypto.randomUUID()
    seller.sales = [{ ...sale, ...made, orderId, buyerId: an.user.id }, ...seller.sales]
    let given = 0
    let depth = 0
    // Goes from the seller up to the top. For Hoa's 200,000, she gets 8 % or 16,000, Minh 12 − 8 =
    // 4 % or 8,000, and Lan 30 − 12 = 18 % or 36,000.
    for (let member: Account | undefined = seller; member; member = parentOf(member)) {
      const { commissionPercent = 0 } = member.membership ?? {}
      const ratePercent = commissionPercent - given
      // Only Lan's commission is tied to the payout; those of the others remain open.
      const commission = {
        id: crypto.randomUUID(),
        sellerId: seller.user.id,
        commissionVnd: (amountVnd * ratePercent) / 100,
        payoutId: member === lan ? payoutId : null,
      }
      member.commissions = [{ ...made, ...commission, depth, ratePercent }, ...member.commissions]
      given = commissionPercent
      depth++
    }
  }

  const payOut = (id: string, amountVnd: number, status: Payout['status'], month: MonthKey) => {
    const bank = {
      bankName: 'Vietcombank',
      bankAccount: '0123456789',
      bankHolder: 'NGUYEN THI LAN',
    }
    const payout = { id, amountVnd, status, ...bank, requestedAt: `${month}-20T12:00:00` }
    lan.payouts = [payout, ...lan.payouts]
  }

  const month = currentMonth()
  const lastMonth = shiftMonth(month, -1)
  // 30 % of 500,000 are the 150,000 that are paid next.
  sell(lan, lastMonth, { plan: 'standard', amountVnd: 500_000, period: 'monthly' }, 'first')
  payOut('first', 150_000, 'paid', lastMonth)
  // Minh keeps 12 %, so Lan's 18 % of 500,000 are the 90,000 requested.
  sell(minh, lastMonth, { plan: 'base', amountVnd: 500_000 }, 'second')
  payOut('second', 90_000, 'requested', lastMonth)
  // This and the next sale have no payout: 36,000 + 1,200,000 are what Lan can withdraw.
  sell(hoa, month, { plan: 'base', amountVnd: 200_000, period: 'monthly' })
  sell(lan, month, { plan: 'premium', amountVnd: 4_000_000, period: 'yearly' })
  return { state, lan, minh, hoa, an }
}
