import {
  dayKeyOf,
  MAX_POSTS_PER_PROFILE_PER_DAY,
  type Post,
  type UploadJob,
  type UploadPlanEntry,
} from '../../../../common/tiktok'
import { baseName } from '../../../kit/format'
import { type ComposeDraft, type DraftVideo, isDeclared } from './composeDraft'
import { daysBetween, daysLater, freeTime, scheduledAt, timesFor, withTime } from './schedule'
import type { TikTokProfile } from './tiktokProfiles'

const MOST_DAYS_PLANNED = 366
/** What was due earlier has lost its moment. */
const MOST_DAYS_LATE = 7

/** What an account may still get. */
export interface Account {
  profile: TikTokProfile
  /** Posts left today. */
  remaining: number
  /** The times at which its other videos appear. */
  taken: readonly number[]
}

interface Dealt {
  jobs: UploadJob[]
  planned: UploadPlanEntry[]
}

interface PlanContext {
  projectId: string
  plan: readonly UploadPlanEntry[]
  now: number
}

const expandCaption = (template: string, fileName: string, position: number): string =>
  template.replaceAll('{filename}', () => fileName).replaceAll('{index}', () => String(position))

/** Posts what an account may post today, and plans the rest for the days after. */
export function splitTodayAndPlan(
  account: Account & { draft: ComposeDraft },
  context: PlanContext,
): Dealt {
  const { profile, draft, remaining, taken } = account
  const posts = draft.videos.flatMap((video, index) =>
    video.fault ? [] : postOf(profile.id, draft, video, index + 1),
  )
  const today = withTimes(posts.slice(0, remaining), taken)
  const planned: UploadPlanEntry[] = []
  let rest = posts.slice(remaining)
  for (const { day, days, room, times } of openDays(profile.id, context)) {
    if (rest.length === 0) break
    const ofDay = rest.slice(0, room).map((post) => putOff(post, days))
    planned.push(...entriesOf(withTimes(ofDay, [...taken, ...times]), day, context, planned.length))
    rest = rest.slice(room)
  }
  return { jobs: today.map((post, index) => jobOf(post, profile, index)), planned }
}

/** Posts that can't go out today do so at the same time of a later day. */
export function planLater(posts: readonly Post[], context: PlanContext): UploadPlanEntry[] {
  const planned: UploadPlanEntry[] = []
  for (const post of posts) {
    const soFar = { ...context, plan: [...context.plan, ...planned] }
    const [first] = openDays(post.profileId, soFar)
    if (!first) continue
    const { day, days, times } = first
    planned.push(...entriesOf([atFreeTime(putOff(post, days), times)], day, soFar, planned.length))
  }
  return planned
}

interface Due {
  jobs: UploadJob[]
  /** They are posted already. */
  settled: UploadPlanEntry[]
  /** Their moment has passed, or their account is gone. */
  lost: UploadPlanEntry[]
}

/** What is due today, in the order of the plan. The rest waits: its account may not post now. */
export function planEntriesToJobs(
  plan: readonly UploadPlanEntry[],
  accounts: readonly Account[],
  isSettled: (entry: UploadPlanEntry) => boolean,
  now: number,
): Due {
  const due: Due = { jobs: [], settled: [], lost: [] }
  for (const entry of plan) {
    const daysLate = daysBetween(startOf(entry.day), now)
    if (daysLate < 0) continue
    const account = accounts.find(({ profile }) => profile.id === entry.profileId)
    if (isSettled(entry)) due.settled.push(entry)
    else if (!account || daysLate > MOST_DAYS_LATE) due.lost.push(entry)
    else {
      const before = due.jobs.filter(({ profileId }) => profileId === entry.profileId)
      if (before.length >= account.remaining) continue
      const times = before.flatMap(({ settings }) => scheduledAt(settings) ?? [])
      const post = atFreeTime(putOff(entry, daysLate), [...account.taken, ...times])
      due.jobs.push(jobOf(post, account.profile, before.length))
    }
  }
  return { ...due, jobs: interleaveByProfile(due.jobs) }
}

/** The first of each account, then the second of each. */
export function interleaveByProfile<Item extends { profileId: string }>(items: Item[]): Item[] {
  const profiles = [...new Set(items.map(({ profileId }) => profileId))]
  const groups = profiles.map((id) => items.filter(({ profileId }) => profileId === id))
  return items.flatMap((_, index) => groups.flatMap((group) => group[index] ?? []))
}

const startOf = (day: string) => Date.parse(`${day}T00:00`)

/** The next days on which an account gets less than it may post. */
function* openDays(profileId: string, { plan, now }: PlanContext) {
  for (let days = 1; days <= MOST_DAYS_PLANNED; days++) {
    const day = dayKeyOf(new Date(daysLater(now, days)))
    const planned = plan.filter((entry) => entry.profileId === profileId && entry.day === day)
    const room = MAX_POSTS_PER_PROFILE_PER_DAY - planned.length
    const times = planned.flatMap(({ settings }) => scheduledAt(settings) ?? [])
    if (room > 0) yield { day, days, room, times }
  }
}

function postOf(
  profileId: string,
  { caption, settings }: ComposeDraft,
  video: DraftVideo,
  position: number,
): Post {
  const { id, path } = video
  const videoName = baseName(path)
  return {
    id,
    profileId,
    videoPath: path,
    videoName,
    settings: { ...settings, aiGenerated: isDeclared(settings, video) },
    caption: expandCaption(caption, videoName, position),
  }
}

/** The first of them has the time of the first; the others follow. */
function withTimes(posts: Post[], taken: readonly number[]): Post[] {
  const settings = posts[0]?.settings
  const times = settings ? timesFor(settings, posts.length, taken) : []
  return posts.map((post, index) => {
    const time = times[index]
    return time === undefined ? post : { ...post, settings: withTime(post.settings, time) }
  })
}

/** The same time of day, some days later. */
function putOff<Item extends Post>(post: Item, days: number): Item {
  const time = scheduledAt(post.settings)
  return time === null
    ? post
    : { ...post, settings: withTime(post.settings, daysLater(time, days)) }
}

export function atFreeTime<Item extends Post>(post: Item, taken: readonly number[]): Item {
  const { settings } = post
  const time = scheduledAt(settings)
  if (time === null) return post
  const free = freeTime(taken, time, settings.scheduleIntervalMinutes)
  return free === time ? post : { ...post, settings: withTime(settings, free) }
}

const entriesOf = (
  posts: Post[],
  day: string,
  { projectId, now }: PlanContext,
  position: number,
): UploadPlanEntry[] =>
  posts.map((post, index) => ({ ...post, day, projectId, createdAt: now + position + index }))

export const jobOf = (
  { id, profileId, videoPath, videoName, caption, settings }: Post,
  profile: TikTokProfile | undefined,
  videoIndex: number,
): UploadJob => ({
  id,
  profileId,
  videoPath,
  videoName,
  caption,
  settings,
  videoIndex,
  profileLabel: profile?.username ?? profile?.label ?? '',
  status: 'queued',
  errorCode: null,
  errorReason: null,
  tiktokPostUrl: null,
  sourceKey: null,
  retries: 0,
  updatedAt: new Date().toISOString(),
})
