import {
  defaultPostSettings,
  MAX_POSTS_PER_PROFILE_PER_DAY,
  type PostSettings,
} from '../../../../common/tiktok'

const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS

/** TikTok takes no time that is closer than this. */
export const SCHEDULE_LEAD_MS = 15 * MINUTE_MS
/** TikTok takes times of whole five minutes. */
const STEP_MS = 5 * MINUTE_MS
/** TikTok takes no time that is further away. */
export const MOST_DAYS_AHEAD = 10

export const INTERVAL_MINUTES = { min: 15, max: 1440, step: 5 }

const BATCH_PAUSE_MINUTES = 20

/** Why a draft can't be posted as it is. */
export type DraftIssue = 'scheduleLead' | 'scheduleTooFar'

export function normalizeInterval(minutes: number): number {
  const { min, max, step } = INTERVAL_MINUTES
  if (!Number.isFinite(minutes)) return min
  return Math.min(max, Math.max(min, Math.round(minutes / step) * step))
}

/** The next time of whole five minutes. */
export const roundedUp = (time: number): number => Math.ceil(time / STEP_MS) * STEP_MS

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

/**
 * A first time that has passed, or has just come too close, gives way to a new one. One that the user has
 * just chosen too close stays, so that they see what is wrong with it.
 */
export function renewedSettings(settings: PostSettings, before: number, now: number): PostSettings {
  const first = scheduledAt(settings)
  if (first === null || first >= now + SCHEDULE_LEAD_MS) return settings
  const wasChosenSo = first >= now && first < before + SCHEDULE_LEAD_MS
  if (wasChosenSo) return settings
  return { ...settings, whenToPost: defaultPostSettings(new Date(now)).whenToPost }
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

/** The time for one more post: the wanted one, or behind what the account has scheduled on that day. */
export function freeTime(taken: readonly number[], wanted: number, interval: number): number {
  const gap = normalizeInterval(interval) * MINUTE_MS
  const last = Math.max(...taken.filter((time) => daysBetween(time, wanted) === 0))
  return last + gap > wanted ? freeTime(taken, last + gap, interval) : wanted
}

/** The times at which so many videos of a draft appear; none where they are posted at once. */
export function timesFor(settings: PostSettings, count: number, taken: readonly number[]) {
  const first = scheduledAt(settings)
  const interval = settings.scheduleIntervalMinutes
  const times: number[] = []
  if (first === null) return times
  for (let index = 0; index < count; index++) {
    const wanted = scheduleTimeFor(first, index, interval)
    times.push(freeTime([...taken, ...times], wanted, interval))
  }
  return times
}

/** `taken` are the times at which other videos of the account appear. */
export function draftIssue(
  { videos, settings }: { videos: readonly unknown[]; settings: PostSettings },
  taken: readonly number[],
  now = Date.now(),
): DraftIssue | null {
  const first = scheduledAt(settings)
  if (videos.length === 0 || first === null) return null
  if (first < now + SCHEDULE_LEAD_MS) return 'scheduleLead'
  const today = Math.min(videos.length, MAX_POSTS_PER_PROFILE_PER_DAY)
  const last = timesFor(settings, today, taken).at(-1) ?? first
  return daysBetween(now, last) > MOST_DAYS_AHEAD ? 'scheduleTooFar' : null
}
