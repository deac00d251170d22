import { z } from 'zod'
import { number } from '../../../common/checks'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import type { ApiSession, DailyQuota, QuotaAccount } from '../../../common/tiktok'
import { log } from '../../lib/log'
import { MAX_POSTS_PER_PROFILE_PER_DAY } from './dailyPosts'
import { TikTokError } from './errors'

const LONGEST_ANSWER_MS = 15_000

/** An answer that doesn't say how many posts are left leaves none. */
const capStatus = z.object({
  remaining: number.catch(0),
  used: number.catch(0),
  limit: number.catch(MAX_POSTS_PER_PROFILE_PER_DAY),
})

export const dailyLimitReached = (used: number, limit: number) =>
  new TikTokError(
    'TikTokDailyLimitReached',
    `Account already posted ${used} videos today (limit ${limit})`,
  )

/**
 * The service knows what all computers of a user post to an account. While it can't be asked, the
 * count of this one has to do.
 */
export async function checkAccountDailyCap(session: ApiSession, username: string | null) {
  const cap = await capOf(session, username)
  if (cap && cap.remaining <= 0) throw dailyLimitReached(cap.used, cap.limit)
}

export const claimAccountDailySlot = (
  session: ApiSession,
  username: string | null,
  jobId: string,
) => askService(session, '/consume', { username, jobId })

/** Adds to the posts of this computer what the service knows of others. */
export async function withOtherPosts(
  posted: DailyQuota['posted'],
  accounts: QuotaAccount[],
  session: ApiSession,
) {
  const names = [...new Set(accounts.map(({ username }) => username))]
  const caps = new Map(
    await Promise.all(names.map(async (name) => [name, await capOf(session, name)] as const)),
  )
  const counted = accounts.map(({ profileId, username }) => {
    const used = caps.get(username)?.used ?? 0
    return [profileId, Math.max(posted[profileId] ?? 0, used)]
  })
  return { ...posted, ...Object.fromEntries(counted) }
}

const capOf = async (session: ApiSession, username: string | null) => {
  const answer = await askService(session, '', { username })
  return capStatus.safeParse(answer).data
}

/** Answers nothing where the service can't be asked, or doesn't answer. */
async function askService(
  { token, apiBaseUrl }: ApiSession,
  path: string,
  body: { username: string | null; jobId?: string },
) {
  if (!token || !apiBaseUrl || !body.username) return
  const address = `${apiBaseUrl.replace(/\/+$/, '')}/server/tiktok/account-cap${path}`
  try {
    const answer = await fetch(address, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(LONGEST_ANSWER_MS),
    })
    if (answer.ok) return parseJsonOrNull(await answer.text())
    log.warn(`[account-cap] HTTP ${answer.status}`)
  } catch (error) {
    log.warn('[account-cap] no answer', error)
  }
}
