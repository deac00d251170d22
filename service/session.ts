import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js'
import { Hono } from 'hono'
import { createMiddleware } from 'hono/factory'
import type { OnlineUser } from '../common/online'

export interface Session {
  /** The token itself is known to the signed-in computer alone. */
  tokenDigest: string
  userId: string
}

export interface UserState {
  user: OnlineUser
}

export interface SessionsState {
  accounts: UserState[]
  sessions: Session[]
}

/**
 * What requests find that are made in a user's name. An area names the part of the account that it
 * works on.
 */
export interface SignedIn<Part = unknown> {
  Variables: { account: Part; session: Session } & Keeping['Variables']
}

export interface Keeping {
  Variables: {
    /**
     * What a request has taken in is given back with this, should the disk not keep it. Otherwise it
     * would be there twice when the user tries again.
     */
    ifNotKept(giveBack: () => void): void
  }
}

/** For `ifNotKept`: these fields are again what they are now. */
export function asNow<Part extends object>(part: Part, ...fields: (keyof Part)[]): () => void {
  const now = { ...part }
  return () => {
    for (const field of fields) part[field] = now[field]
  }
}

/** For tokens and codes that nobody may guess. */
export const randomText = () => bytesToHex(randomBytes(32))

/** What the service keeps of a token. */
export const digestOf = (token: string) => bytesToHex(sha256(utf8ToBytes(token)))

/** Lets only requests through that carry the token of a session. */
export const requireSession = (state: SessionsState) =>
  createMiddleware<SignedIn>(async (c, next) => {
    const [, token = ''] = /^Bearer (.+)$/.exec(c.req.header('Authorization') ?? '') ?? []
    const tokenDigest = digestOf(token)
    const session = state.sessions.find((open) => open.tokenDigest === tokenDigest)
    const account = state.accounts.find(({ user }) => user.id === session?.userId)
    if (!session || !account) return c.body(null, 401)
    c.set('session', session)
    c.set('account', account)
    await next()
  })

export const auth = (state: SessionsState) =>
  new Hono<SignedIn<UserState>>()
    .get('/get-session', (c) => c.json({ user: c.var.account.user }))
    .post('/sign-out', (c) => {
      const { tokenDigest } = c.var.session
      state.sessions = state.sessions.filter((session) => session.tokenDigest !== tokenDigest)
      return c.json({})
    })
