import { type Context, Hono } from 'hono'
import { z } from 'zod'
import { text } from '../../common/checks'
import { bodyOf } from '../body'

/** An upload that has pressed the Post button. */
export interface ClaimedPost {
  /** In small letters. */
  username: string
  jobId: string
  /** Milliseconds since the epoch. */
  at: number
}

/** How many videos all computers together may post to a TikTok account in a day. */
const DAILY_LIMIT = 20

/** For so long the application remembers its posts as well. */
const REMEMBERED_MS = 7 * 24 * 3600_000

const normalized = text.transform((name) => name.trim().replace(/^@/, '').toLowerCase())

export const accountCap = (state: { tiktokClaims: ClaimedPost[] }) =>
  new Hono()
    .post('/', async (c) => {
      const { username } = await bodyOf(c, z.object({ username: normalized }))
      const startOfDay = new Date().setHours(0, 0, 0, 0)
      const isCounted = (claim: ClaimedPost) =>
        claim.username === username && claim.at >= startOfDay
      const used = state.tiktokClaims.filter(isCounted).length
      return c.json({ remaining: Math.max(0, DAILY_LIMIT - used), used, limit: DAILY_LIMIT })
    })
    .post('/consume', async (c: Context) => {
      const { username, jobId } = await bodyOf(c, z.object({ username: normalized, jobId: text }))
      const now = Date.now()
      const remembered = state.tiktokClaims.filter(({ at }) => at > now - REMEMBERED_MS)
      const isKnown = remembered.some((claim) => claim.jobId === jobId)
      state.tiktokClaims = isKnown ? remembered : [...remembered, { username, jobId, at: now }]
      return c.body(null, 204)
    })
