import { isUnderWay, isWaiting, outcomeOf } from '../../../../../common/tiktok/outcome'
import type { TikTokProfile } from '../../work/tiktokProfiles'
import type { UploadRow } from '../../work/tiktokState'

/** It had ended before this moment. */
export const isOver = (row: UploadRow, moment: number): boolean =>
  outcomeOf(row) !== null && Date.parse(row.updatedAt ?? '') <= moment

/** It was not posted, or may not have been, though the user did not want that. */
const hasFailed = ({ status }: UploadRow): boolean => status === 'failed'

export interface QueueSummary {
  total: number
  done: number
  accepted: number
  failed: number
  /** Their ids. */
  waiting: string[]
  running: boolean
}

export const summarize = (rows: UploadRow[]): QueueSummary => ({
  total: rows.length,
  done: rows.filter((row) => outcomeOf(row) === 'posted' && !row.isAccepted).length,
  accepted: rows.filter(({ isAccepted }) => isAccepted).length,
  failed: rows.filter(hasFailed).length,
  waiting: rows.filter(isWaiting).map(({ id }) => id),
  running: rows.some(isUnderWay),
})

export interface AccountQueueSummary extends QueueSummary {
  profile: TikTokProfile
}

/** Of each account that has videos in the queue, in the order of the profiles. */
export function summarizeAccounts(
  rows: UploadRow[],
  profiles: TikTokProfile[],
): AccountQueueSummary[] {
  const ids = new Set([...profiles.map(({ id }) => id), ...rows.map(({ profileId }) => profileId)])
  return [...ids].flatMap((id) => {
    const own = rows.filter(({ profileId }) => profileId === id)
    if (own.length === 0) return []
    const profile = profiles.find((one) => one.id === id) ?? placeholderProfile(id, own)
    return { profile, ...summarize(own) }
  })
}

/** Stands for an account that has been removed. */
const placeholderProfile = (id: string, [row]: UploadRow[]): TikTokProfile => ({
  id,
  label: row?.profileLabel || id,
  username: null,
  avatarUrl: null,
  loginStatus: 'unknown',
  lastVerifiedAt: null,
  createdAt: '',
  userDataDir: '',
  proxy: null,
  engine: '',
})

/** In a day, what happens now comes first, then what went wrong, then what is still to come. */
function rank(row: UploadRow): number {
  if (isUnderWay(row)) return 0
  if (hasFailed(row)) return 1
  if (isWaiting(row)) return 2
  return outcomeOf(row) === 'posted' ? 4 : 3
}

export interface QueueDay {
  /** See `dayKeyOf`. */
  day: string
  rows: UploadRow[]
}

/** Today first, then the days to come, then those that are over. */
export function daysOf(rows: UploadRow[], today: string): QueueDay[] {
  const days = [...new Set(rows.map(({ day }) => day))].sort()
  const over = days.filter((day) => day < today).reverse()
  return [...days.filter((day) => day >= today), ...over].map((day) => ({
    day,
    rows: rows.filter((row) => row.day === day).toSorted((one, other) => rank(one) - rank(other)),
  }))
}
