import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import {
  type DailyQuota,
  defaultPostSettings,
  MAX_POSTS_PER_PROFILE_PER_DAY,
  type PostedVideo,
  type PostSettings,
  type StartedOnComputers,
  type UploadJob,
  type UploadPlanEntry,
} from '../../../../common/tiktok'
import { mayBeOnTikTok } from '../../../../common/tiktok/outcome'
import type { OpenProject } from '../../../project/work'
import type { ComposeDraftFile, Drafts } from './composeDraft'
import { isFinished } from './jobList'
import { scheduledAt, type TakenTimes } from './schedule'
import { NONE_STARTED, type Starts, startsIn } from './startsIn'
import { invokeTiktokDailyQuota } from './tiktokClient'
import { findProfile, listProfiles, profileDisplayName } from './tiktokProfiles'
import type { AddNotice, RunState, TikTokState } from './tiktokState'
import type { Holds } from './waits'

/** All that is to be posted from a project, and what is done with it. */
export interface TikTokStore {
  project: OpenProject
  /** By the accounts' profiles; some may be of accounts that are switched off or gone. */
  drafts: Atom<Drafts>
  /** The latest that hold something which the application has found out by itself (`learn`). */
  learntDrafts: Atom<Drafts | null>
  /** As the disk had them when they were last read or written here. */
  storedDrafts: Atom<Drafts>
  /** When the user has removed videos from the drafts, by their ids. */
  removed: Atom<Readonly<Record<string, number>>>
  selectedTab: Atom<string | null>
  /** What a new draft begins with. */
  freshSettings: Atom<PostSettings>
  notice: Atom<AddNotice | null>
  /** What is being posted, then what waits for it, then what has ended, the latest first. */
  jobs: Atom<UploadJob[]>
  /** In percent, of the one that is being posted. */
  progress: Atom<number | null>
  /** TikTok has a question for a person, for which the window of that one has come forward. */
  asksPerson: Atom<boolean>
  plan: Atom<UploadPlanEntry[]>
  quota: Atom<DailyQuota>
  /** Those of other projects, where nothing happens as long as this one is open. */
  jobsElsewhere: Atom<(UploadJob & { projectId: string })[]>
  planElsewhere: Atom<UploadPlanEntry[]>
  /** What was started on any computer. */
  started: Atom<StartedOnComputers>
  starts: ReadonlyAtom<Starts>
  /** When the project came from elsewhere, perhaps from another computer that is yet to be heard of; 0 if it didn't. */
  takenUpAt: Atom<number>
  /** Since when this computer was awake and connected, in milliseconds since the epoch: else it hears of no others. */
  hearsSince: Atom<number>
  /** The names of all projects, by their ids. */
  projectNames: Atom<Record<string, string>>
  /** The ids of posts whose files were made anew since they were started. */
  remade: Atom<ReadonlySet<string>>
  holds: Atom<Holds>
  /** How much more than usual TikTok wants or a video takes, until it appears. */
  slowUploadMs: Atom<number>
  run: Atom<RunState>
  /** False until jobs, plan and the posts of the day are read. */
  isReady: Atom<boolean>
  startProblem: Atom<TikTokState['startProblem']>
  /** Follows the clock, by which days and times pass. */
  now: Atom<number>
}

export function makeTikTokStore(
  project: OpenProject,
  { drafts, selectedTab, removed = {} }: Omit<ComposeDraftFile, 'version'>,
): TikTokStore {
  const started = createAtom<StartedOnComputers>(NONE_STARTED)
  return {
    project,
    drafts: createAtom(drafts),
    learntDrafts: createAtom<Drafts | null>(null),
    storedDrafts: createAtom<Drafts>({}),
    removed: createAtom<Readonly<Record<string, number>>>(removed),
    selectedTab: createAtom(selectedTab),
    freshSettings: createAtom(defaultPostSettings()),
    notice: createAtom<AddNotice | null>(null),
    jobs: createAtom<UploadJob[]>([]),
    progress: createAtom<number | null>(null),
    asksPerson: createAtom(false),
    plan: createAtom<UploadPlanEntry[]>([]),
    quota: createAtom<DailyQuota>({ limit: MAX_POSTS_PER_PROFILE_PER_DAY, posted: {} }),
    jobsElsewhere: createAtom<(UploadJob & { projectId: string })[]>([]),
    planElsewhere: createAtom<UploadPlanEntry[]>([]),
    started,
    starts: createAtom(() => startsIn(started.get())),
    takenUpAt: createAtom(0),
    hearsSince: createAtom(Date.now()),
    projectNames: createAtom<Record<string, string>>({}),
    remade: createAtom<ReadonlySet<string>>(new Set<string>()),
    holds: createAtom<Holds>({}),
    slowUploadMs: createAtom(0),
    run: createAtom<RunState>({ kind: 'idle' }),
    isReady: createAtom(false),
    startProblem: createAtom<TikTokState['startProblem']>(null),
    now: createAtom(Date.now()),
  }
}

/**
 * For what the application finds out by itself, such as the lengths of videos. That is no reason to save the drafts:
 * other computers may have them too, perhaps with an earlier version that can't read what this one writes.
 */
export function learn(
  { drafts, learntDrafts, storedDrafts }: TikTokStore,
  change: (drafts: Drafts) => Drafts,
): void {
  const latest = change(drafts.get())
  learntDrafts.set(latest)
  storedDrafts.set(change)
  drafts.set(latest)
}

/** When posts of an account appear, by their ids: those that TikTok has, that wait and that are planned. */
export function takenTimes(
  { drafts, jobs, jobsElsewhere, plan, planElsewhere }: TikTokStore,
  profileId: string,
): TakenTimes {
  const { videos = [] } = drafts.get()[profileId] ?? {}
  // Who posts a corrected video has deleted the earlier one on TikTok, and wants its time.
  const isPostedAgain = ({ videoPath }: UploadJob) =>
    videos.some(({ path, evenPosted }) => evenPosted && path === videoPath)
  const queued = [...jobs.get(), ...jobsElsewhere.get()].filter(
    (job) => !isFinished(job) || (mayBeOnTikTok(job) && !isPostedAgain(job)),
  )
  return new Map(
    [...queued, ...plan.get(), ...planElsewhere.get()].flatMap((post) => {
      const time = post.profileId === profileId ? scheduledAt(post.settings) : null
      return time === null ? [] : [[post.id, time] as const]
    }),
  )
}

/** What new plans have to reckon with. */
export const planContext = ({ project, plan, planElsewhere }: TikTokStore) => ({
  projectId: project.id,
  plan: [...plan.get(), ...planElsewhere.get()],
  now: Date.now(),
})

/** Asks how much has been posted today, also from other computers. */
export async function readQuota({ quota }: TikTokStore): Promise<void> {
  const accounts = listProfiles().map(({ id, username }) => ({ profileId: id, username }))
  quota.set(await invokeTiktokDailyQuota(accounts))
}

/** How many videos an account may still get today. What waits for it takes its place. */
export function remainingOf(
  { quota, jobs }: Pick<TikTokStore, 'quota' | 'jobs'>,
  profileId: string,
): number {
  const { limit, posted } = quota.get()
  const waiting = jobs.get().filter((job) => job.profileId === profileId && !isFinished(job))
  return Math.max(0, limit - (posted[profileId] ?? 0) - waiting.length)
}

/** Says where a video was posted: the account, and the project if it was another one. */
export function placeName(
  { project, projectNames }: TikTokStore,
  { profileId, projectId }: Pick<PostedVideo, 'profileId' | 'projectId'>,
): string {
  const profile = findProfile(profileId)
  const other = projectId === project.id ? undefined : projectNames.get()[projectId ?? '']
  return [profile && profileDisplayName(profile), other].filter(Boolean).join(' · ')
}
