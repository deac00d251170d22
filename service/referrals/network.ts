import type { UserState } from '../session'

/** So many levels deep the network of collaborators may get. */
export const MAX_LEVEL = 4

/** The place of a collaborator in the network. Who is removed keeps it, with all who are below. */
export interface Membership {
  /** Directly above; null directly below the service. */
  parentId: string | null
  commissionPercent: number
  status: 'active' | 'removed' | 'left'
  /** An ISO date, as are the others here. */
  joinedAt: string
}

export interface Invite {
  id: string
  email: string
  commissionPercent: number
}

export interface NetworkState {
  /** Null for who has never been a collaborator. */
  membership: Membership | null
  /** To people without an account. */
  invites: Invite[]
}

export type Member = UserState & NetworkState

/** What the rules of the network forbid. */
export type Fault = 'alreadyIn' | 'aboveYou' | 'tooDeep' | 'rateTooHigh' | 'rateTooLow'

export const isActive = (membership: Membership | null): membership is Membership =>
  membership?.status === 'active'

export const isSameEmail = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()

/** Who is below whom, and the rules for that. What changes somebody answers a fault when it did not. */
export function createNetwork<Account extends Member>(state: { accounts: Account[] }) {
  const parentOf = ({ membership }: Account) =>
    state.accounts.find(({ user }) => user.id === membership?.parentId)

  const levelOf = (account: Account): number => {
    const parent = parentOf(account)
    return parent ? levelOf(parent) + 1 : 1
  }

  /** All who are below somebody, at any depth. */
  const below = ({ user }: Account): Account[] =>
    state.accounts
      .filter(({ membership }) => membership?.parentId === user.id)
      .flatMap((child) => [child, ...below(child)])

  const isTooHigh = (percent: number, parent: Account | undefined) =>
    percent > (parent?.membership?.commissionPercent ?? 100)

  const isTooLow = (percent: number, account: Account) =>
    below(account).some(
      ({ membership }) => isActive(membership) && membership.commissionPercent > percent,
    )

  /** For somebody who brings so many levels along. */
  const isTooDeep = (parent: Account, levels = 1) => levelOf(parent) + levels > MAX_LEVEL

  /** Makes somebody a collaborator, below the service itself where there is no parent. */
  function add(account: Account, parent: Account | undefined, percent: number): Fault | null {
    if (isActive(account.membership)) return 'alreadyIn'
    if (parent) {
      const branch = below(account) // of who was removed earlier
      if (parent === account || branch.includes(parent)) return 'aboveYou'
      const levels = Math.max(...[account, ...branch].map(levelOf)) - levelOf(account) + 1
      if (isTooDeep(parent, levels)) return 'tooDeep'
    }
    if (isTooHigh(percent, parent)) return 'rateTooHigh'
    if (isTooLow(percent, account)) return 'rateTooLow'
    account.membership = {
      parentId: parent?.user.id ?? null,
      commissionPercent: percent,
      status: 'active',
      joinedAt: new Date().toISOString(),
    }
    return null
  }

  return {
    parentOf,
    levelOf,
    below,
    add,

    invite(email: string, inviter: Account, commissionPercent: number): Fault | null {
      if (isTooDeep(inviter)) return 'tooDeep'
      if (isTooHigh(commissionPercent, inviter)) return 'rateTooHigh'
      const others = inviter.invites.filter((invite) => !isSameEmail(invite.email, email))
      inviter.invites = [...others, { id: crypto.randomUUID(), email, commissionPercent }]
      return null
    },

    /** Who signs up with an invited e-mail is a collaborator from then on. */
    acceptInvites(newcomer: Account) {
      for (const inviter of state.accounts) {
        const invite = inviter.invites.find(({ email }) => isSameEmail(email, newcomer.user.email))
        if (!invite || !isActive(inviter.membership)) continue
        inviter.invites = inviter.invites.filter((other) => other !== invite)
        // The inviter's own rate may be lower by now.
        const percent = Math.min(invite.commissionPercent, inviter.membership.commissionPercent)
        add(newcomer, inviter, percent)
      }
    },

    changeRate(account: Account, commissionPercent: number): Fault | null {
      if (!account.membership) return null
      if (isTooHigh(commissionPercent, parentOf(account))) return 'rateTooHigh'
      if (isTooLow(commissionPercent, account)) return 'rateTooLow'
      account.membership = { ...account.membership, commissionPercent }
      return null
    },
  }
}
