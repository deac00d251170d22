import { digestOf } from './session'
import { type Account, emptyState, type ServiceState } from './state'

/** For tests and the gallery: what a service keeps when this token belongs to its only user. */
export const signedInState = (account: Account, token: string): ServiceState => ({
  ...emptyState(),
  accounts: [account],
  sessions: [{ tokenDigest: digestOf(token), userId: account.user.id }],
})
