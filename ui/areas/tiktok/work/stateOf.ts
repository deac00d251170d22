import { dayKeyOf, type UploadJob, type UploadPlanEntry } from '../../../../common/tiktok'
import { type ComposeDraft, emptyDraft } from './composeDraft'
import { activeProfileId, NO_PROFILE } from './draftActions'
import { idsOf, isFinished } from './jobList'
import { draftIssue, scheduledAt } from './schedule'
import { isProfileEnabled, listProfiles } from './tiktokProfiles'
import type { StartBlocker, TikTokState, UploadRow } from './tiktokState'
import { remainingOf, type TikTokStore, takenTimes } from './tiktokStore'

/** What the screens show. */
export function stateOf(store: TikTokStore): TikTokState {
  const allProfiles = listProfiles()
  const profiles = allProfiles.filter(isProfileEnabled)
  const jobs = store.jobs.get()
  // For a moment, what changes its place is in both.
  const inJobs = new Set(idsOf(jobs))
  const plan = store.plan.get().filter(({ id }) => !inJobs.has(id))
  const now = store.now.get()
  const stored = store.drafts.get()
  const ofProfiles = <Value>(find: (profileId: string) => Value) =>
    Object.fromEntries(profiles.map(({ id }) => [id, find(id)]))

  const empty = emptyDraft(store.freshSettings.get())
  const drafts = ofProfiles((id) => stored[id] ?? empty)
  const tabIssues = ofProfiles((id) => draftIssue(stored[id] ?? empty, takenTimes(store, id), now))
  const remainingByProfile = ofProfiles((id) => remainingOf(store, id))
  const labels = new Map(allProfiles.map(({ id, username, label }) => [id, username ?? label]))
  return {
    isReady: store.isReady.get(),
    profiles,
    activeProfileId: activeProfileId(store),
    drafts,
    unassigned: stored[NO_PROFILE]?.videos.length ?? 0,
    tabIssues,
    notice: store.notice.get(),
    rows: [
      ...jobs.map((job) => rowOfJob(job, stored[job.profileId], store.progress.get(), now)),
      ...plan.map((entry) => rowOfEntry(entry, labels.get(entry.profileId))),
    ],
    plan,
    dailyLimit: store.quota.get().limit,
    remainingByProfile,
    run: store.run.get(),
    busy: jobs.some((job) => !isFinished(job)),
    blocker: startBlocker(drafts, tabIssues, remainingByProfile),
    startProblem: store.startProblem.get(),
  }
}

function startBlocker(
  drafts: Record<string, ComposeDraft>,
  issues: TikTokState['tabIssues'],
  remaining: Record<string, number>,
): StartBlocker | null {
  const filled = Object.keys(drafts).filter((id) => drafts[id]?.videos.some(({ fault }) => !fault))
  if (filled.length === 0) return 'noVideos'
  if (filled.every((id) => !remaining[id])) return 'quotaExhausted'
  const found = filled.flatMap((id) => issues[id] ?? [])
  return found.find((issue) => issue === 'scheduleLead') ?? found[0] ?? null
}

const isoOrNull = (time: number | null) => (time === null ? null : new Date(time).toISOString())

function rowOfJob(
  job: UploadJob,
  draft: ComposeDraft | undefined,
  progress: number | null,
  now: number,
): UploadRow {
  const { id, profileId, profileLabel, videoPath, videoName, settings, status } = job
  const { errorCode, errorReason, tiktokPostUrl, updatedAt } = job
  return {
    id,
    profileId,
    profileLabel,
    videoPath,
    videoName,
    status,
    errorCode,
    errorReason,
    tiktokPostUrl,
    updatedAt,
    progress: status === 'queued' || isFinished(job) ? null : progress,
    appearsAt: isoOrNull(scheduledAt(settings)),
    day: dayKeyOf(isFinished(job) ? new Date(updatedAt) : new Date(now)),
    isInDraft: isFinished(job) && (draft?.videos.some((video) => video.id === id) ?? false),
  }
}

function rowOfEntry(entry: UploadPlanEntry, profileLabel = ''): UploadRow {
  const { id, profileId, videoPath, videoName, settings, day } = entry
  return {
    id,
    profileId,
    profileLabel,
    videoPath,
    videoName,
    day,
    status: 'scheduled',
    progress: null,
    errorCode: null,
    errorReason: null,
    tiktokPostUrl: null,
    appearsAt: isoOrNull(scheduledAt(settings)),
    updatedAt: null,
    isInDraft: false,
  }
}
