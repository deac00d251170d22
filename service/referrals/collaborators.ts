/*
 * Serves the collaborator side of referrals: applying, the people below a collaborator, their
 * rates, and invitations. The routes for membership and application come first and are open to any
 * signed-in account; the check after them stops whoever is not an active collaborator, so the
 * order of registration matters. The rules of the network live in `createNetwork`, whose faults
 * are passed on as refusals. A change is preceded by `ifNotKept` with the fields it touches.
 */
import { type Context, Hono } from 'hono'
import { z } from 'zod'
import {
  type ApplicationAnswer,
  type CollaboratorApplication,
  type CollaboratorProfile,
  type DownlineInvite,
  type DownlineNode,
  newApplication,
} from '../../common/referrals'
import { bodyOf } from '../body'
import { asNow, type SignedIn, type UserState } from '../session'
import { type Commission, type EarningsState, earnings, sumOf } from './earnings'
import {
  createNetwork,
  isActive,
  isSameEmail,
  MAX_LEVEL,
  type Membership,
  type NetworkState,
} from './network'
import { inMonth, linkOf, type ReferralsState } from './referrals'
import { refuse } from './refuse'

export interface CollaboratorsState extends NetworkState, EarningsState {
  application: CollaboratorApplication | null
}

type Collaborator = UserState & ReferralsState & CollaboratorsState

/** Nobody reviews applications here, so each is approved at once. */
const FIRST_PERCENT = 30

const rate = z.object({ commissionPercent: z.number().min(0).max(100) })
/**
 * The address is only trimmed here; the route checks its form itself, to answer with the refusal
 * 'email'.
 */
const newMember = rate.extend({ email: z.string().trim() })

export function collaborators(state: { accounts: Collaborator[] }) {
  const network = createNetwork(state)

  // Null also for who was removed or left. At level 3 somebody can still be added below, at level
  // 4 no longer.
  function profileOf(account: Collaborator): CollaboratorProfile | null {
    if (!isActive(account.membership)) return null
    const level = network.levelOf(account)
    return {
      userId: account.user.id,
      level,
      commissionPercent: account.membership.commissionPercent,
      parentName: network.parentOf(account)?.user.name ?? null,
      referralLink: linkOf(account),
      canAddDownline: level < MAX_LEVEL,
      maxLevel: MAX_LEVEL,
    }
  }

  // Goes by the membership alone, so a removed collaborator can apply again although the earlier
  // application still reads 'approved'.
  const applicationOf = ({ application, membership }: Collaborator): ApplicationAnswer => ({
    application,
    canApply: !isActive(membership),
  })

  /** With what was sold in the branch, and what its owner's collaborator above got of it. */
  function nodeOf(
    account: Collaborator,
    above: Collaborator,
    isWanted: ReturnType<typeof inMonth>,
  ) {
    // The branch includes the account itself and everybody below, so the figures of nested nodes
    // overlap and must not be added up.
    const branch = [account, ...network.below(account)]
    const sellers = new Set(branch.map(({ user }) => user.id))
    const sales = branch.flatMap((seller) => seller.sales.filter(isWanted))
    // Keeps only what `above` got from sellers in this branch. If they got 300 from one branch and
    // 200 from another, the first shows 300.
    const isOfBranch = ({ sellerId }: Commission) => sellers.has(sellerId)
    // The cast holds because nodes are made only from `network.below`, which finds people by their
    // membership. `parentId` is taken out as the answer calls it `parentUserId`.
    const { parentId, ...membership } = account.membership as Membership
    return {
      userId: account.user.id,
      parentUserId: parentId ?? '',
      level: network.levelOf(account),
      name: account.user.name,
      email: account.user.email,
      ...membership,
      stats: {
        orders: sales.length,
        revenueVnd: sales.reduce((sum, { amountVnd }) => sum + amountVnd, 0),
        commissionVnd: sumOf(above.commissions.filter(isWanted).filter(isOfBranch)),
      },
    }
  }

  // Searches only below the caller, so a stranger's id finds nobody. Removed members are still
  // found, and the routes check for them.
  const findBelow = (c: Context<SignedIn<Collaborator>>) =>
    network.below(c.var.account).find(({ user }) => user.id === c.req.param('userId'))

  return (
    new Hono<SignedIn<Collaborator>>()
      .get('/me/membership', (c) => c.json({ profile: profileOf(c.var.account) }))
      .get('/me/application', (c) => c.json(applicationOf(c.var.account)))
      .post('/me/application', async (c) => {
        const { account } = c.var
        await bodyOf(c, newApplication)
        c.var.ifNotKept(asNow(account, 'application', 'membership'))
        // Without a parent the account lands at level 1. A returning member with somebody active
        // below at 40 percent gets 'rateTooLow', and the application stays as it was.
        const fault = network.add(account, undefined, FIRST_PERCENT)
        if (fault) return refuse(c, fault)
        const createdAt = new Date().toISOString()
        account.application = { status: 'approved', createdAt, adminNote: null }
        return c.json(applicationOf(account))
      })
      // What follows is for collaborators.
      .use((c, next) =>
        isActive(c.var.account.membership) ? next() : Promise.resolve(refuse(c, 'notCollaborator')),
      )
      .route('/', earnings)
      .get('/me/downline', (c) => {
        const { account } = c.var
        const isWanted = inMonth(c.req.query('month'))
        const nodes = network.below(account).map((other) => nodeOf(other, account, isWanted))
        return c.json<{ nodes: DownlineNode[] }>({ nodes })
      })
      .post('/me/downline', async (c) => {
        const { account } = c.var
        const { email, commissionPercent } = await bodyOf(c, newMember)
        if (!z.email().safeParse(email).success) return refuse(c, 'email')
        const known = state.accounts.find(({ user }) => isSameEmail(user.email, email))
        c.var.ifNotKept(asNow(known ?? account, 'membership', 'invites'))
        // An existing account joins at once, while an unknown address gets an invitation. The
        // caller's own address answers 'alreadyIn'.
        const fault = known
          ? network.add(known, account, commissionPercent)
          : network.invite(email, account, commissionPercent)
        return fault ? refuse(c, fault) : c.json({})
      })
      .patch('/downline/:userId', async (c) => {
        const { commissionPercent } = await bodyOf(c, rate)
        const member = findBelow(c)
        if (!member || !isActive(member.membership)) return refuse(c, 'notBelow')
        c.var.ifNotKept(asNow(member, 'membership'))
        // The rate must lie between the highest active one below and the parent's: with 10 below
        // and 30 above, 5 and 35 are refused.
        const fault = network.changeRate(member, commissionPercent)
        return fault ? refuse(c, fault) : c.json({})
      })
      .delete('/downline/:userId', (c) => {
        const member = findBelow(c)
        if (!member?.membership) return refuse(c, 'notBelow')
        c.var.ifNotKept(asNow(member, 'membership'))
        // Only the status changes. The kept `parentId` holds the branch together, so those below
        // stay in the caller's downline.
        member.membership = { ...member.membership, status: 'removed' }
        return c.json({})
      })
      .get('/me/invites', (c) =>
        c.json<{ invites: DownlineInvite[] }>({
          invites: c.var.account.invites.map((invite) => ({ ...invite, status: 'pending' })),
        }),
      )
      .delete('/invites/:id', (c) => {
        const { account } = c.var
        const others = account.invites.filter(({ id }) => id !== c.req.param('id'))
        // An equal length means that no invitation had this id.
        if (others.length === account.invites.length) return refuse(c, 'noInvite')
        c.var.ifNotKept(asNow(account, 'invites'))
        account.invites = others
        return c.json({})
      })
  )
}
