/*
 * Sends requests for referrals and collaborators through the whole router, without opening a port,
 * to a sample network that is built anew for each test. People ask by way of the helpers of
 * `start`, which answer the JSON of a success, or status and message of a refusal, so that one
 * `expect` covers either. The accounts handed out are the very objects of the state, so a test can
 * read or change them between requests. The expected sums follow from the sales and rates of the
 * sample and have to change with them.
 */
import { expect, test } from 'vitest'
import { currentMonth, shiftMonth } from '../../common/months'
import { createRouter } from '../router'
import { digestOf } from '../session'
import { type Account, newAccount } from '../state'
import { sampleNetwork } from './sampleNetwork'

/**
 * The sample dates its sales by the current month, so the month asked for is computed too.
 */
const month = currentMonth()
const bank = { bankName: 'Vietcombank', bankAccount: '0123456789', bankHolder: 'NGUYEN THI LAN' }

/** A service at which everybody of the sample is signed in, and Khanh, who is new. */
function start() {
  const { state, ...people } = sampleNetwork()
  const khanh = newAccount('Khanh', 'khanh@example.com')
  // Has to come before the sessions, which are derived from the accounts: otherwise Khanh would
  // not be signed in.
  state.accounts.push(khanh)
  // The user's id serves as the token. The state holds its digest, while `ask` sends the id
  // itself.
  state.sessions = state.accounts.map(({ user }) => ({
    tokenDigest: digestOf(user.id),
    userId: user.id,
  }))
  const service = createRouter(state)
  /** Where the service refuses something, this answers the status, and what the user is told. */
  const ask =
    (method: string) =>
    async ({ user }: Account, path: string, body?: object) => {
      // The loopback address is needed, since the router answers 403 to other hosts. The language
      // is fixed because the tests look for English words.
      const answer = await service.fetch(
        new Request(`http://127.0.0.1/server/${path}`, {
          method,
          headers: { Authorization: `Bearer ${user.id}`, 'Accept-Language': 'en' },
          body: body && JSON.stringify(body),
        }),
      )
      if (answer.ok) return answer.json()
      const text = await answer.text()
      // A refusal in words comes as JSON, another one with an empty body: a code that is taken
      // gives [409, ''].
      return [answer.status, text.startsWith('{') ? JSON.parse(text).message : text]
    }
  return {
    ...people,
    khanh,
    state,
    get: ask('GET'),
    post: ask('POST'),
    patch: ask('PATCH'),
    remove: ask('DELETE'),
  }
}

test('a code is one user’s alone, also after they chose another, and brings them others', async () => {
  const { get, post, lan, khanh, an } = start()
  expect(await post(khanh, 'referrals/me/code', { code: 'lan-shop' })).toEqual([409, ''])
  // This does not fit the pattern for codes, which is checked before the owner is looked up: hence
  // 400 and not 409.
  expect(await post(lan, 'referrals/me/code', { code: 'lan' })).toEqual([400, ''])
  const renamed = { code: 'lan-2027', link: 'https://shop.example.com/?ref=lan-2027' }
  expect(await post(lan, 'referrals/me/code', { code: 'lan-2027' })).toMatchObject(renamed)
  // The former code is among Lan's `earlierCodes` by now and still counts as hers.
  expect(await post(khanh, 'referrals/me/code', { code: 'lan-shop' })).toEqual([409, ''])

  const claim = (account: Account, code: string) => post(account, 'referrals/claim', { code })
  // One's own code and an unknown one are no errors: they answer `claimed: false` and leave the
  // referrer as it was.
  expect(await claim(lan, 'lan-shop')).toEqual({ claimed: false })
  expect(await claim(khanh, 'nobody')).toEqual({ claimed: false })
  expect((await get(khanh, 'referrals/me')).hasReferrer).toBe(false)
  expect(await claim(khanh, 'lan-shop')).toEqual({ claimed: true })
  expect(await claim(khanh, 'lan-shop')).toEqual({ claimed: true }) // its answer had got lost
  expect((await get(khanh, 'referrals/me')).hasReferrer).toBe(true)

  const { users, ...counts } = await get(lan, 'referrals/me/referees')
  // Minh, An and Khanh, who has just claimed, make three. Only An has bought from Lan: the
  // standard plan last month and the premium one this month.
  expect(counts).toEqual({ total: 3, purchased: 1 })
  expect(users).toContainEqual({
    userId: an.user.id,
    name: 'An',
    email: 'an@example.com',
    joinedAt: an.user.createdAt,
    purchases: 2,
    lastPlanName: 'Premium',
  })
})

test('every amount is that of its month, and all of them that of all time', async () => {
  const { get, lan, minh, hoa } = start()
  // Compared by position: what can be withdrawn comes first, what is requested second and what is
  // paid last.
  const summary = async (query: string) =>
    Object.values((await get(lan, `collaborators/me/commissions${query}`)).summary)
  // Lan gets 30 % of her own sale of 4,000,000, which is 1,200,000, and 30 − 12 = 18 % of Hoa's
  // 200,000, which is 36,000.
  expect(await summary(`?month=${month}`)).toEqual([1_236_000, 0, 0, 0])
  // Requested are 18 % of Minh's 500,000, and paid are 30 % of Lan's own 500,000.
  expect(await summary(`?month=${shiftMonth(month, -1)}`)).toEqual([0, 90_000, 0, 150_000])
  expect(await summary('')).toEqual([1_236_000, 90_000, 0, 150_000])
  // Only Lan's own sales count here. Hoa's base plan of this month brings her a commission but no
  // conversion.
  const sales = await get(lan, `referrals/me/conversions?month=${month}`)
  expect(sales).toMatchObject({ base: 0, standard: 0, premium: 1 })

  const { nodes } = await get(lan, 'collaborators/me/downline')
  // The stats of a person include the sales of those below, and the commission is Lan's share of
  // them: for Minh 500,000 + 200,000 = 700,000, of which 18 % are 126,000.
  expect(nodes).toMatchObject([
    {
      userId: minh.user.id,
      parentUserId: lan.user.id,
      level: 2,
      status: 'active',
      stats: { orders: 2, revenueVnd: 700_000, commissionVnd: 126_000 },
    },
    {
      userId: hoa.user.id,
      parentUserId: minh.user.id,
      level: 3,
      stats: { orders: 1, revenueVnd: 200_000, commissionVnd: 36_000 },
    },
  ])
})

test('a withdrawal takes all there is, once; what is rejected can be withdrawn again', async () => {
  const { get, post, lan } = start()
  const withdraw = () => post(lan, 'collaborators/me/payouts', bank)
  expect(await withdraw()).toEqual({})
  expect(await withdraw()).toEqual([409, expect.stringContaining('no commission left')])
  const { payouts, availableVnd } = await get(lan, 'collaborators/me/payouts')
  expect(availableVnd).toBe(0)
  // The latest request comes first, which is why index 0 below is the one just made.
  expect(payouts.map(({ amountVnd }: { amountVnd: number }) => amountVnd)).toEqual([
    1_236_000, 90_000, 150_000,
  ])

  // Only the status changes, directly in the state. The commissions are left alone, so that they
  // can be withdrawn again has to follow from the status of their payout.
  lan.payouts = lan.payouts.map((payout, index) =>
    index === 0 ? { ...payout, status: 'rejected' } : payout,
  )
  expect(await get(lan, 'collaborators/me/payouts')).toMatchObject({ availableVnd: 1_236_000 })
  await withdraw()
  expect(await get(lan, 'collaborators/me/payouts')).toMatchObject({ availableVnd: 0 })
})

test('an application makes a collaborator at once, whom only then the others’ pages answer', async () => {
  const { get, post, khanh } = start()
  const application = { fullName: 'Khanh', phone: '0900000000', note: null }
  const notYet = [404, 'You are not a collaborator yet.']
  // Membership is answered to everybody, with null for those who have none, whereas payouts are
  // refused to them.
  expect(await get(khanh, 'collaborators/me/membership')).toEqual({ profile: null })
  expect(await get(khanh, 'collaborators/me/payouts')).toEqual(notYet)
  expect(await post(khanh, 'collaborators/me/application', application)).toMatchObject({
    application: { status: 'approved' },
    canApply: false,
  })
  // With nobody above, Khanh starts at level 1 with 30 %. The link is empty as long as no code is
  // chosen.
  expect((await get(khanh, 'collaborators/me/membership')).profile).toMatchObject({
    level: 1,
    commissionPercent: 30,
    parentName: null,
    referralLink: '',
    canAddDownline: true,
    maxLevel: 4,
  })
  expect(await get(khanh, 'collaborators/me/payouts')).toEqual({ payouts: [], availableVnd: 0 })
})

test('rates fall from level to level, and only those above change them', async () => {
  const { patch, lan, minh, hoa, khanh } = start()
  const change = (by: Account, of: Account, commissionPercent: number) =>
    patch(by, `collaborators/downline/${of.user.id}`, { commissionPercent })
  // The bounds are the neighbours' rates: Hoa may not exceed Minh's 12, although Lan has 30, and
  // Minh may not fall below Hoa's 8.
  expect(await change(lan, hoa, 13)).toEqual([409, expect.stringContaining('higher')])
  expect(await change(lan, minh, 7)).toEqual([409, expect.stringContaining('lower')])
  expect(await change(lan, minh, 31)).toEqual([409, expect.stringContaining('higher')])
  // No network could allow this, so it gets a bare 400 instead of words.
  expect(await change(lan, minh, -1)).toEqual([400, ''])
  // Minh is above Hoa, and Khanh is in no network: neither is below the one who asks.
  expect(await change(hoa, minh, 9)).toEqual([409, expect.stringContaining('no longer')])
  expect(await change(lan, khanh, 9)).toEqual([409, expect.stringContaining('no longer')])
  // The same rate as Minh's is allowed. Minh's share of Hoa's sales is the difference, now 0 %.
  expect(await change(lan, hoa, 12)).toEqual({})
  expect(hoa.membership?.commissionPercent).toBe(12)
})

test('whoever is removed stays in the list, with all below, and may come back elsewhere', async () => {
  const { get, post, remove, lan, minh, hoa, an, khanh } = start()
  // Upper case shows that accounts are found by email whatever its case.
  const add = (by: Account, { user }: Account, commissionPercent: number) =>
    post(by, 'collaborators/me/downline', { email: user.email.toUpperCase(), commissionPercent })
  expect(await add(lan, hoa, 5)).toEqual([409, expect.stringContaining('already')])
  // An gets to level 4, the last one, and therefore cannot add Khanh.
  expect(await add(hoa, an, 8)).toEqual({})
  expect(await add(an, khanh, 8)).toEqual([409, expect.stringContaining('another level')])

  expect(await remove(lan, `collaborators/downline/${minh.user.id}`)).toEqual({})
  const { nodes } = await get(lan, 'collaborators/me/downline')
  // These are Minh, Hoa and An: removing Minh neither removes nor moves those below him.
  expect(nodes.map(({ status }: { status: string }) => status)).toEqual([
    'removed',
    'active',
    'active',
  ])
  expect(await get(minh, 'collaborators/me/membership')).toEqual({ profile: null })
  // Though removed, Minh still has his place above Hoa, so this would close a circle.
  expect(await add(hoa, minh, 8)).toEqual([409, expect.stringContaining('above you')])
  // Hoa's 8 % still binds Minh on his return: 7 is too low, while 9 lies between 8 and Lan's 30.
  expect(await add(lan, minh, 7)).toEqual([409, expect.stringContaining('lower')])
  expect(await add(lan, minh, 9)).toEqual({})
})

test('an invite can be replaced and revoked; each mistake is told in words', async () => {
  const { get, post, remove, lan } = start()
  const invite = (email: string, commissionPercent: number) =>
    post(lan, 'collaborators/me/downline', { email, commissionPercent })
  // A faulty address gets a message that can be shown, not the bare 400 of a malformed body.
  expect(await invite('new', 9)).toEqual([409, expect.stringContaining('email')])
  expect(await invite('new@example.com', 31)).toEqual([409, expect.stringContaining('higher')])
  await invite('new@example.com', 9)
  // The address differs only in case, so this replaces the first invite. The list below shows the
  // newer spelling and rate.
  await invite('New@example.com', 10)
  const { invites } = await get(lan, 'collaborators/me/invites')
  expect(invites).toEqual([
    { id: expect.any(String), email: 'New@example.com', commissionPercent: 10, status: 'pending' },
  ])
  const path = `collaborators/invites/${invites[0].id}`
  expect(await remove(lan, path)).toEqual({})
  expect(await remove(lan, path)).toEqual([409, expect.stringContaining('gone')])
})
