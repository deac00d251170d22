import { format, isSameDay } from 'date-fns'
import {
  defaultPostSettings,
  MAX_POSTS_PER_PROFILE_PER_DAY,
  type PostSettings,
} from '../../../../common/tiktok'
import { type ComposeDraft, isCaptionTooLong } from './composeDraft'

const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS

/** TikTok takes no time that is closer than 15 to 20 minutes, and filling in its page takes a while. */
export const SCHEDULE_LEAD_MS = 25 * MINUTE_MS
/** TikTok takes times of whole five minutes. */
const STEP_MS = 5 * MINUTE_MS
/** TikTok takes no time that is further away. */
export const MOST_DAYS_AHEAD = 10

export const INTERVAL_MINUTES = { min: 15, max: 1440, step: 5 }

const BATCH_PAUSE_MINUTES = 20

/** Why a draft can't be posted as it is. */
export type DraftIssue = 'captionTooLong' | 'scheduleLead' | 'scheduleTooFar'

export function normalizeInterval(minutes: number): number {
  const { min, max, step } = INTERVAL_MINUTES
  if (!Number.isFinite(minutes)) return min
  return Math.min(max, Math.max(min, Math.round(minutes / step) * step))
}

/** The next time of whole five minutes. */
export const roundedUp = (time: number): number => Math.ceil(time / STEP_MS) * STEP_MS

/** The first time on this day that TikTok takes, as "HH:mm"; null where it takes every one. */
export function firstTimeOn(day: Date, now: number): string | null {
  const first = roundedUp(now + SCHEDULE_LEAD_MS)
  if (isSameDay(day, first)) return format(first, 'HH:mm')
  return day.getTime() < first ? '24:00' : null
}

/** When a post appears; null for at once. */
export function scheduledAt({ whenToPost }: PostSettings): number | null {
  if (whenToPost.kind === 'now') return null
  const time = Date.parse(whenToPost.dateISO)
  return Number.isNaN(time) ? null : time
}

export const withTime = (settings: PostSettings, time: number): PostSettings => ({
  ...settings,
  whenToPost: { kind: 'schedule', dateISO: new Date(time).toISOString() },
})

/** Whether the first post can't appear any more when it should. */
export const isTooSoon = (settings: PostSettings, now: number): boolean =>
  (scheduledAt(settings) ?? Infinity) < now + SCHEDULE_LEAD_MS

/**
 * A first time that has just come too close gives way to the next possible one, and one that has passed to a new one.
 * One that the user has just chosen too close stays, so that they see what is wrong with it.
 */
export function renewedSettings(settings: PostSettings, before: number, now: number): PostSettings {
  const first = scheduledAt(settings)
  if (first === null || !isTooSoon(settings, now)) return settings
  if (first < now) return { ...settings, whenToPost: defaultPostSettings(new Date(now)).whenToPost }
  const wasChosenSo = first < before + SCHEDULE_LEAD_MS
  return wasChosenSo ? settings : withTime(settings, roundedUp(now + SCHEDULE_LEAD_MS))
}

/** Between every twenty videos there is a longer pause. */
function scheduleTimeFor(first: number, index: number, interval: number): number {
  const minutes = normalizeInterval(interval)
  const batch = Math.floor(index / MAX_POSTS_PER_PROFILE_PER_DAY)
  return first + (index * minutes + batch * BATCH_PAUSE_MINUTES) * MINUTE_MS
}

/** The same time of day, some days later, also where the clocks are changed between. */
export function daysLater(time: number, days: number): number {
  const date = new Date(time)
  return date.setDate(date.getDate() + days)
}

/** Whole days from the date of one moment to that of the other. */
export function daysBetween(from: number, to: number): number {
  const midnight = (time: number) => new Date(time).setHours(0, 0, 0, 0)
  return Math.round((midnight(to) - midnight(from)) / DAY_MS)
}

/** When an account's posts appear, by their ids. */
export type TakenTimes = ReadonlyMap<string, number>

const gapOf = (minutes: number) => normalizeInterval(minutes) * MINUTE_MS

/** The wanted time where that is far enough from all others, or else the next free one. They are in order. */
function freeTimeIn(inOrder: readonly number[], wanted: number, gap: number): number {
  let time = wanted
  for (const other of inOrder) {
    if (other >= time + gap) break
    if (other > time - gap) time = other + gap
  }
  return time
}

/** The time for one more post of an account, whose others appear at these. */
export const freeTime = (taken: Iterable<number>, wanted: number, interval: number): number =>
  freeTimeIn(inOrder(taken), wanted, gapOf(interval))

const inOrder = (times: Iterable<number>) => [...times].sort((one, other) => one - other)

/** The times at which so many videos of a draft appear; none where they are posted at once. */
export function timesFor(settings: PostSettings, count: number, taken: Iterable<number>): number[] {
  const first = scheduledAt(settings)
  const interval = settings.scheduleIntervalMinutes
  if (first === null) return []
  const all = inOrder(taken)
  return Array.from({ length: count }, (_, index) => {
    const time = freeTimeIn(all, scheduleTimeFor(first, index, interval), gapOf(interval))
    all.splice(all.findLastIndex((other) => other < time) + 1, 0, time)
    return time
  })
}

/**
 * The times of an account's posts once the first would come too soon. Only what is too near by then moves as
 * well, which is when half of its interval is gone.
 */
export function timesAhead(
  posts: readonly { time: number; interval: number }[],
  taken: Iterable<number>,
  soonest: number,
): number[] {
  const fixed = inOrder(taken)
  let next = roundedUp(soonest)
  return posts.map(({ time, interval }) => {
    const gap = Math.max(gapOf(INTERVAL_MINUTES.min), gapOf(interval) / 2)
    const moved = time >= next ? time : freeTimeIn(fixed, next, gap)
    next = roundedUp(moved + gap)
    return moved
  })
}

/** `taken` are the times at which other videos of the account appear. */
export function draftIssue(
  draft: ComposeDraft,
  taken: Iterable<number>,
  now = Date.now(),
): DraftIssue | null {
  if (isCaptionTooLong(draft)) return 'captionTooLong'
  const { videos, settings } = draft
  const first = scheduledAt(settings)
  if (first === null) return null
  if (isTooSoon(settings, now)) return 'scheduleLead'
  if (videos.length === 0) return null
  const today = Math.min(videos.length, MAX_POSTS_PER_PROFILE_PER_DAY)
  const last = timesFor(settings, today, taken).at(-1) ?? first
  return daysBetween(now, last) > MOST_DAYS_AHEAD ? 'scheduleTooFar' : null
}
