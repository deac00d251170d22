/*
 * Lets users choose a referral code, enter somebody else's, and see whom and what their own has
 * brought them. The routes expect the signed-in account in `c.var.account` and look through the
 * accounts of the shared state for owners and referees. Changes are made to the account in place;
 * before each one, the present values are handed to `ifNotKept`, so that they can return if the
 * state can't be written.
 */
import { Hono } from 'hono'
import { z } from 'zod'
import { text } from '../../common/checks'
import { monthOf } from '../../common/months'
import {
  type Conversion,
  type MyReferral,
  REFERRAL_CODE_PATTERN,
  type Referees,
  type ReferralConversions,
} from '../../common/referrals'
import { bodyOf } from '../body'
import { asNow, type SignedIn, type UserState } from '../session'

/** A plan that somebody bought through a user's link. */
export interface Sale extends Conversion {
  /**
   * The conversions are counted by this. It is left out of the list that is sent, as is the buyer.
   */
  plan: 'base' | 'standard' | 'premium'
  buyerId: string
}

export interface ReferralsState {
  /** Empty until the user chooses one. */
  referralCode: string
  /** These keep working. */
  earlierCodes: string[]
  /** Whose code the user has entered. */
  referrerId: string | null
  /**
   * The page where customers buy, which links lead to. There is none: an address on this computer would
   * be of no use to them.
   */
  shopUrl: string
  /** The latest ones first. */
  sales: Sale[]
}

type Referrer = UserState & ReferralsState

/**
 * Without a shop or a code there is no link, and the empty string says so.
 */
export const linkOf = ({ shopUrl, referralCode }: ReferralsState) =>
  shopUrl && referralCode ? `${shopUrl}?ref=${referralCode}` : ''

/** Picks what was in the month that a request names; all where it names none. */
export const inMonth =
  (month: string | undefined) =>
  ({ createdAt }: { createdAt: string }) =>
    !month || monthOf(createdAt) === month

export function referrals(state: { accounts: Referrer[] }) {
  // Earlier codes count as well, so nobody else can take over a code that is already in
  // circulation.
  const ownerOf = (code: string) =>
    state.accounts.find(
      ({ referralCode, earlierCodes }) => referralCode === code || earlierCodes.includes(code),
    )

  const myReferral = (account: Referrer): MyReferral => ({
    code: account.referralCode,
    link: linkOf(account),
    hasReferrer: account.referrerId !== null,
    standIn: account.shopUrl === '',
  })

  return new Hono<SignedIn<Referrer>>()
    .get('/me', (c) => c.json(myReferral(c.var.account)))
    .post('/me/code', async (c) => {
      const { account } = c.var
      const { code } = await bodyOf(c, z.object({ code: text.regex(REFERRAL_CODE_PATTERN) }))
      const owner = ownerOf(code)
      // One's own codes pass, so that a user can repeat the request or return to an earlier code.
      if (owner && owner !== account) return c.body(null, 409)
      // Has to precede the assignments, since it is the values of this moment that may have to
      // come back.
      c.var.ifNotKept(asNow(account, 'referralCode', 'earlierCodes'))
      // From 'lan-shop' to 'lan-2027', the earlier codes become ['lan-shop']; going back makes
      // them ['lan-2027']. The filter drops the empty code of a first choice and the one that is
      // current again.
      const codes = [account.referralCode, ...account.earlierCodes]
      account.earlierCodes = codes.filter((earlier) => earlier && earlier !== code)
      account.referralCode = code
      return c.json(myReferral(account))
    })
    .get('/me/conversions', (c) => {
      const sales = c.var.account.sales.filter(inMonth(c.req.query('month')))
      const count = (wanted: Sale['plan']) => sales.filter(({ plan }) => plan === wanted).length
      return c.json<ReferralConversions>({
        base: count('base'),
        standard: count('standard'),
        premium: count('premium'),
        conversions: sales.map(({ plan, buyerId, ...conversion }) => conversion),
      })
    })
    .get('/me/referees', (c) => {
      const { account } = c.var
      const users = state.accounts
        .filter(({ referrerId }) => referrerId === account.user.id)
        .map(({ user: { id, name, email, createdAt } }) => {
          // Only what was bought through this user counts. As the latest sales come first,
          // `bought[0]` is the last purchase.
          const bought = account.sales.filter(({ buyerId }) => buyerId === id)
          return {
            userId: id,
            name,
            email,
            joinedAt: createdAt,
            purchases: bought.length,
            lastPlanName: bought[0]?.planName ?? null,
          }
        })
        .toSorted((one, other) => other.joinedAt.localeCompare(one.joinedAt))
      const purchased = users.filter(({ purchases }) => purchases > 0).length
      return c.json<Referees>({ users, total: users.length, purchased })
    })
    .post('/claim', async (c) => {
      const { account } = c.var
      const owner = ownerOf((await bodyOf(c, z.object({ code: text }))).code)
      if (!owner || owner === account) return c.json({ claimed: false })
      c.var.ifNotKept(asNow(account, 'referrerId'))
      // The first referrer stays for good: repeating the same code answers true again, while the
      // code of another user answers false.
      account.referrerId ??= owner.user.id
      return c.json({ claimed: account.referrerId === owner.user.id })
    })
}
