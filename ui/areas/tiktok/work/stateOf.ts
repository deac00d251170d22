/*
 * Reads the store and turns it into plain values for the screens; nothing here writes to it.
 * `stateOf` gives jobs and plan entries one row shape: `rowOfJob` or `rowOfEntry` fills in most of
 * a row, and `more` adds the rest. `waitsOf` and `startBlocker` tell why videos don't go out or a
 * start isn't possible. `outlookOf` stands apart: it works out how the drafts would be split
 * between today and the plan, and sums that up by account.
 */
import {
  dayKeyOf,
  type Post,
  type TikTokProfile,
  type UploadJob,
  type UploadPlanEntry,
} from '../../../../common/tiktok'
import { isUnderWay, isWaiting, outcomeOf } from '../../../../common/tiktok/outcome'
import { type ComposeDraft, emptyDraft, isDisputed } from './composeDraft'
import { isDue, splitTodayAndPlan } from './dealOut'
import { activeProfileId, NO_PROFILE } from './draftActions'
import { idsOf, isAccepted, isFinished, isQueued } from './jobList'
import { isSameFile } from './postedVideos'
import { draftIssue, scheduledAt } from './schedule'
import { isProfileEnabled, listProfiles } from './tiktokProfiles'
import type { Outlook, StartBlocker, TikTokState, UploadRow, Wait } from './tiktokState'
import { planContext, remainingOf, type TikTokStore, takenTimes } from './tiktokStore'
import { type AccountWait, waitOf, waitOfAll } from './waits'

/** What the screens show. */
export function stateOf(store: TikTokStore): TikTokState {
  const allProfiles = listProfiles()
  const profiles = allProfiles.filter(isProfileEnabled)
  const jobs = store.jobs.get()
  // For a moment, what changes its place is in both.
  const inJobs = new Set(idsOf(jobs))
  // The job wins over a plan entry with the same id, so that no post is listed or counted twice.
  const plan = store.plan.get().filter(({ id }) => !inJobs.has(id))
  const now = store.now.get()
  const stored = store.drafts.get()
  const ofProfiles = <Value>(find: (profileId: string) => Value) =>
    Object.fromEntries(profiles.map(({ id }) => [id, find(id)]))

  // Stands in for each account without a stored draft. It is only handed out here and not put in
  // the store.
  const empty = emptyDraft(store.freshSettings.get())
  const drafts = ofProfiles((id) => stored[id] ?? empty)
  const tabIssues = ofProfiles((id) =>
    draftIssue(stored[id] ?? empty, takenTimes(store, id).values(), now),
  )
  const remainingByProfile = ofProfiles((id) => remainingOf(store, id))
  // From all accounts, also those that are switched off: only a post whose account was removed
  // counts as `isAccountGone`.
  const labels = new Map(allProfiles.map(({ id, username, label }) => [id, username ?? label]))
  const started = Object.values(drafts).filter(({ isLeftOut }) => !isLeftOut)
  // For a plan entry no key is passed, so only the `remade` set decides. For a job, the file it
  // was started with is also compared with the one it has now; if either key is missing, that
  // comparison is skipped.
  const more = (post: Post, postedKey: string | null = null) => ({
    isAccountGone: !labels.has(post.profileId),
    isRemade:
      store.remade.get().has(post.id) ||
      (postedKey !== null &&
        post.startedKey !== undefined &&
        !isSameFile(post.startedKey, postedKey)),
    evenPosted: post.evenPosted ?? false,
  })
  return {
    isReady: store.isReady.get(),
    profiles,
    activeProfileId: activeProfileId(store),
    drafts,
    unassigned: stored[NO_PROFILE]?.videos.length ?? 0,
    tabIssues,
    notice: store.notice.get(),
    rows: [
      ...jobs.map((job) => ({
        ...rowOfJob(store, job, now),
        ...more(job, job.sourceKey),
      })),
      ...plan.map((entry) => ({
        ...rowOfEntry(entry, now, labels.get(entry.profileId)),
        ...more(entry),
      })),
    ],
    plan,
    dailyLimit: store.quota.get().limit,
    remainingByProfile,
    run: store.run.get(),
    waits: waitsOf(store, profiles),
    disputed: started.flatMap((draft) => draft.videos.filter((video) => isDisputed(draft, video)))
      .length,
    busy: jobs.some((job) => !isFinished(job)),
    blocker: startBlocker(drafts, tabIssues),
    startProblem: store.startProblem.get(),
  }
}

function startBlocker(
  drafts: Record<string, ComposeDraft>,
  issues: TikTokState['tabIssues'],
): StartBlocker | null {
  // A draft counts only if it takes part in the start and has at least one video without a fault.
  const filled = Object.entries(drafts).flatMap(([id, { videos, isLeftOut }]) =>
    !isLeftOut && videos.some(({ fault }) => !fault) ? id : [],
  )
  if (filled.length === 0) return 'noVideos'
  const found = filled.flatMap((id) => issues[id] ?? [])
  // `scheduleLead` goes before the issues of earlier accounts; otherwise the first account with an
  // issue decides.
  return found.find((issue) => issue === 'scheduleLead') ?? found[0] ?? null
}

/** Why videos that are due are not posted for now: all of them, or those of single accounts. */
function waitsOf(store: TikTokStore, profiles: TikTokProfile[]): Wait[] {
  const now = store.now.get()
  const holds = store.holds.get()
  const waiting = [
    ...store.jobs.get().filter(isQueued),
    ...store.plan.get().filter((entry) => isDue(entry, now)),
  ]
  // False while nothing waits to be posted, so that a general hold isn't shown without need.
  const all = waiting.length > 0 && waitOfAll(holds)
  const shown = ({ code, reason, until }: AccountWait, profileId: string | null): Wait => ({
    profileId,
    code,
    reason,
    until: Number.isFinite(until) ? new Date(until).toISOString() : null,
  })
  // Whose login has expired is told before there is anything to post.
  const ids = new Set([
    ...profiles.filter(({ loginStatus }) => loginStatus === 'expired').map(({ id }) => id),
    ...waiting.map(({ profileId }) => profileId),
  ])
  // A general wait already covers the accounts' own waits that end by themselves. Those without an
  // end are listed beside it, as they remain when the general one is over.
  const ofAccounts = [...ids].flatMap((id) => {
    const wait = waitOf(holds, id)
    return wait && !(all && Number.isFinite(wait.until)) ? shown(wait, id) : []
  })
  return all ? [shown(all, null), ...ofAccounts] : ofAccounts
}

const isoOrNull = (time: number | null) => (time === null ? null : new Date(time).toISOString())

/** What has waited past its time gets another one when its turn comes. */
const timeAhead = ({ settings }: Post, now: number) => {
  // A time that equals `now` counts as past: with `now` at 1000, a post set for 1000 gets null and
  // one set for 1001 keeps its time.
  const time = scheduledAt(settings)
  return isoOrNull(time !== null && time > now ? time : null)
}

const dayOf = (time: string | number) => dayKeyOf(new Date(time))

type PlainRow = Omit<UploadRow, 'isAccountGone' | 'isRemade' | 'evenPosted'>

function rowOfJob(store: TikTokStore, job: UploadJob, now: number): PlainRow {
  const { id, profileId, profileLabel, videoPath, videoName, settings, status } = job
  const { errorCode, errorReason, backInDraft, tiktokPostUrl, updatedAt } = job
  const draft = store.drafts.get()[profileId]
  // A finished job keeps its time even when that has passed, while one that isn't finished loses
  // it.
  const appearsAt = isFinished(job) ? isoOrNull(scheduledAt(settings)) : timeAhead(job, now)
  // Decides the day of the row. A video posted on Monday to appear on Wednesday is listed under
  // Wednesday, one that failed on Monday under Monday. Without a time to appear, a finished job
  // goes by its last change and others by today.
  const isToAppear = isWaiting(job) || outcomeOf(job) === 'posted'
  // The store has one `progress` and one `asksPerson` for the job that is being posted, so other
  // rows must not show them.
  return {
    id,
    profileId,
    profileLabel,
    videoPath,
    videoName,
    status,
    errorCode,
    errorReason,
    backInDraft,
    tiktokPostUrl,
    updatedAt,
    progress: isUnderWay(job) ? store.progress.get() : null,
    asksPerson: isUnderWay(job) && store.asksPerson.get(),
    appearsAt,
    day: dayOf((isToAppear && appearsAt) || (isFinished(job) ? updatedAt : now)),
    isAccepted: isAccepted(job, now),
    isInDraft: isFinished(job) && (draft?.videos.some((video) => video.id === id) ?? false),
  }
}

/**
 * The label is empty when the account is gone, as the caller then finds none.
 */
function rowOfEntry(entry: UploadPlanEntry, now: number, profileLabel = ''): PlainRow {
  const { id, profileId, videoPath, videoName, day } = entry
  // An entry that is due looks like a queued job. Its day is that of a time still ahead, else
  // today if it is due, else the planned one.
  const isDueNow = isDue(entry, now)
  const appearsAt = timeAhead(entry, now)
  return {
    id,
    profileId,
    profileLabel,
    videoPath,
    videoName,
    day: appearsAt ? dayOf(appearsAt) : isDueNow ? dayOf(now) : day,
    status: isDueNow ? 'queued' : 'scheduled',
    progress: null,
    asksPerson: false,
    errorCode: null,
    errorReason: null,
    tiktokPostUrl: null,
    appearsAt,
    updatedAt: null,
    isAccepted: false,
    isInDraft: false,
  }
}

/** What a start would give to each account that has videos, and when. */
export function outlookOf(store: TikTokStore): Record<string, Outlook> {
  const context = planContext(store)
  const drafts = store.drafts.get()
  const entries = listProfiles().flatMap((profile) => {
    const draft = drafts[profile.id]
    // Accounts that are switched off or have no video without a fault are missing from the result,
    // rather than there with a count of 0.
    if (!isProfileEnabled(profile) || !draft?.videos.some(({ fault }) => !fault)) return []
    const taken = takenTimes(store, profile.id)
    const remaining = remainingOf(store, profile.id)
    const { jobs, planned } = splitTodayAndPlan({ profile, draft, remaining, taken }, context)
    const posts = [...jobs, ...planned]
    // Posts without a time drop out here but still count in `count`. The check for an empty list
    // is needed because `Math.min()` of nothing is Infinity.
    const times = posts.flatMap(({ settings }) => scheduledAt(settings) ?? [])
    const from = times.length > 0 ? Math.min(...times) : null
    const to = times.length > 0 ? Math.max(...times) : null
    // With `now` at 100, `from` at 200 and taken times 90, 150 and 300, only 150 counts. Without
    // `from` the limit is 0, so nothing does.
    const behind = [...taken.values()].filter(
      (time) => time > store.now.get() && time < (from ?? 0),
    )
    const outlook: Outlook = { count: posts.length, from, to, behind: behind.length }
    return [[profile.id, outlook] as const]
  })
  return Object.fromEntries(entries)
}
