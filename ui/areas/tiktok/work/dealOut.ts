import {
  dayKeyOf,
  MAX_POSTS_PER_PROFILE_PER_DAY,
  type Post,
  type UploadJob,
  type UploadPlanEntry,
  uploadPost,
} from '../../../../common/tiktok'
import { baseName } from '../../../kit/format'
import { type ComposeDraft, expandCaption, isDeclared } from './composeDraft'
import { idsOf } from './jobList'
import {
  daysBetween,
  daysLater,
  freeTime,
  MOST_DAYS_AHEAD,
  scheduledAt,
  type TakenTimes,
  timesFor,
  withTime,
} from './schedule'
import type { TikTokProfile } from './tiktokProfiles'

const MOST_DAYS_PLANNED = 366
/** What was due earlier has lost its moment. */
const MOST_DAYS_LATE = 7

/** What an account may still get. */
export interface Account {
  profile: TikTokProfile
  /** Posts left today. */
  remaining: number
  taken: TakenTimes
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

/**
 * Posts what an account may post today, and plans the rest for the days after. What was chosen for videos that have
 * come back holds, unless all are to be `asInForm`.
 */
export function splitTodayAndPlan(
  account: Account & { draft: ComposeDraft; asInForm?: boolean },
  context: PlanContext,
): Dealt {
  const { profile, draft, remaining, taken, asInForm } = account
  const posts = postsOf(profile.id, draft, asInForm).filter((_, i) => !draft.videos[i]?.fault)
  const times = [...taken.values()]
  const today = withTimes(posts.slice(0, remaining), times, context.now)
  const planned: UploadPlanEntry[] = []
  let rest = posts.slice(today.length)
  let leastDays = today.length > 0 ? 1 : 0 // what is uploaded on another day appears a day after the last
  for (const { day, room } of openDays(profile.id, context)) {
    const [first] = rest
    if (!first) break
    const days = Math.max(leastDays, daysTooEarly(first, startOf(day)))
    const wanted = rest.slice(0, room).map((post) => putOff(post, days))
    const ofDay = withTimes(wanted, times, startOf(day))
    if (ofDay.length > 0) leastDays = days + 1
    planned.push(...entriesOf(ofDay, day, context, planned.length))
    rest = rest.slice(ofDay.length)
  }
  return { jobs: today.map((post, index) => jobOf(post, profile, index)), planned }
}

/** Posts that can't be uploaded today are on a later day, and appear on that day at the earliest. */
export function planLater(
  posts: readonly Post[],
  taken: TakenTimes,
  context: PlanContext,
): UploadPlanEntry[] {
  const planned: UploadPlanEntry[] = []
  const moved = new Set(idsOf(posts))
  const times = new Map([...taken].filter(([id]) => !moved.has(id)))
  for (const post of posts) {
    const soFar = { ...context, plan: [...context.plan, ...planned] }
    const [first] = openDays(post.profileId, soFar)
    if (!first) continue
    const { day } = first
    const later = atFreeTime(putOff(post, daysTooEarly(post, startOf(day))), times)
    times.set(post.id, scheduledAt(later.settings) ?? 0)
    planned.push(...entriesOf([later], day, soFar, planned.length))
  }
  return planned
}

interface Due {
  jobs: UploadJob[]
  /** They are posted already. */
  settled: UploadPlanEntry[]
  /** Their moment has passed. */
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
  const times = new Map(accounts.map(({ profile, taken }) => [profile.id, new Map(taken)]))
  for (const entry of plan) {
    if (!isDue(entry, now)) continue
    if (isSettled(entry)) due.settled.push(entry)
    else if (daysSince(entry, now) > MOST_DAYS_LATE) due.lost.push(entry)
    else {
      const account = accounts.find(({ profile }) => profile.id === entry.profileId)
      const taken = times.get(entry.profileId)
      const before = due.jobs.filter(({ profileId }) => profileId === entry.profileId)
      if (!account || !taken || before.length >= account.remaining) continue
      const post = atFreeTime(putOff(entry, daysTooEarly(entry, now)), taken)
      taken.set(post.id, scheduledAt(post.settings) ?? 0)
      due.jobs.push(jobOf(post, account.profile, before.length))
    }
  }
  return { ...due, jobs: interleaveByProfile(due.jobs) }
}

export const isDue = (entry: UploadPlanEntry, now: number): boolean =>
  daysBetween(dueOf(entry), now) >= 0

/** How long nobody has waited for it any more. */
export const daysSince = (entry: UploadPlanEntry, now: number): number =>
  daysBetween(Math.max(dueOf(entry), entry.createdAt), now)

/** Its day may be that of another part of the world: the user travels, and the time of the post stays. */
const dueOf = ({ day, settings }: UploadPlanEntry) =>
  Math.min(startOf(day), scheduledAt(settings) ?? Infinity)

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
    if (room > 0) yield { day, room }
  }
}

/** One for each video of a draft. */
export function postsOf(
  profileId: string,
  { caption, settings, videos }: ComposeDraft,
  asInForm = false,
): Post[] {
  let last = 0
  return videos.map((video) => {
    const { id, path, evenPosted } = video
    const videoName = baseName(path)
    const kept = asInForm ? undefined : video.kept
    const position = kept?.position ?? last + 1
    const expanded = expandCaption(caption, videoName, position)
    // What has come back with this caption keeps its "{index}", and new ones are counted on from there.
    if (!kept || kept.caption === expanded) last = Math.max(last, position)
    const declared = { aiGenerated: isDeclared(settings, video) }
    return {
      id,
      profileId,
      videoPath: path,
      videoName,
      position,
      evenPosted,
      settings: { ...settings, ...(kept?.settings ?? declared) },
      caption: kept?.caption ?? expanded,
    }
  })
}

/**
 * The first of them has the time of the first; the others follow. Their times are taken from then on. Left out are
 * those whose time TikTok doesn't take yet on this day.
 */
function withTimes(posts: Post[], taken: number[], day: number): Post[] {
  const settings = posts[0]?.settings
  if (!settings || scheduledAt(settings) === null) return posts
  const times = timesFor(settings, posts.length, taken).filter(
    (time) => daysBetween(day, time) <= MOST_DAYS_AHEAD,
  )
  taken.push(...times)
  return posts.flatMap((post, index) => {
    const time = times[index]
    return time === undefined ? [] : { ...post, settings: withTime(post.settings, time) }
  })
}

/** How many days before its upload a post would appear. */
const daysTooEarly = ({ settings }: Post, uploadedAt: number) =>
  Math.max(0, daysBetween(scheduledAt(settings) ?? uploadedAt, uploadedAt))

/** The same time of day, some days later. */
function putOff<Item extends Post>(post: Item, days: number): Item {
  const time = scheduledAt(post.settings)
  return time === null
    ? post
    : { ...post, settings: withTime(post.settings, daysLater(time, days)) }
}

/** The wanted time, or else the next that the account has free. */
export function atFreeTime<Item extends Post>(post: Item, taken: TakenTimes): Item {
  const { id, settings } = post
  const time = scheduledAt(settings)
  if (time === null) return post
  const others = [...taken].flatMap(([other, at]) => (other === id ? [] : at))
  const free = freeTime(others, time, settings.scheduleIntervalMinutes)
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
  post: Post,
  profile: TikTokProfile | undefined,
  videoIndex: number,
): UploadJob => ({
  ...uploadPost.parse(post), // a plan says more of it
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
