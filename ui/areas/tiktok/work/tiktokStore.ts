import { type Atom, createAtom } from '@xstate/store-react'
import {
  type DailyQuota,
  defaultPostSettings,
  MAX_POSTS_PER_PROFILE_PER_DAY,
  type PostSettings,
  type UploadJob,
  type UploadPlanEntry,
} from '../../../../common/tiktok'
import type { OpenProject } from '../../../project/work'
import type { ComposeDraft, ComposeDraftFile } from './composeDraft'
import { isFinished, mayBeOnTikTok } from './jobList'
import { scheduledAt } from './schedule'
import type { AddNotice, RunState, TikTokState } from './tiktokState'

/** All that is to be posted from a project, and what is done with it. */
export interface TikTokStore {
  project: OpenProject
  /** By the accounts' profiles; some may be of accounts that are switched off or gone. */
  drafts: Atom<Record<string, ComposeDraft>>
  selectedTab: Atom<string | null>
  /** What a new draft begins with. */
  freshSettings: Atom<PostSettings>
  notice: Atom<AddNotice | null>
  /** What is being posted, then what waits for it, then what has ended, the latest first. */
  jobs: Atom<UploadJob[]>
  /** In percent, of the one that is being posted. */
  progress: Atom<number | null>
  plan: Atom<UploadPlanEntry[]>
  quota: Atom<DailyQuota>
  /** When videos of other projects appear, by the accounts' profiles. */
  timesElsewhere: Atom<Record<string, number[]>>
  run: Atom<RunState>
  /** False until jobs, plan and the posts of the day are read. */
  isReady: Atom<boolean>
  startProblem: Atom<TikTokState['startProblem']>
  /** Follows the clock, by which days and times pass. */
  now: Atom<number>
}

export function makeTikTokStore(
  project: OpenProject,
  { drafts, selectedTab }: Omit<ComposeDraftFile, 'version'>,
): TikTokStore {
  return {
    project,
    drafts: createAtom(drafts),
    selectedTab: createAtom(selectedTab),
    freshSettings: createAtom(defaultPostSettings()),
    notice: createAtom<AddNotice | null>(null),
    jobs: createAtom<UploadJob[]>([]),
    progress: createAtom<number | null>(null),
    plan: createAtom<UploadPlanEntry[]>([]),
    quota: createAtom<DailyQuota>({ limit: MAX_POSTS_PER_PROFILE_PER_DAY, posted: {} }),
    timesElsewhere: createAtom({}),
    run: createAtom<RunState>({ kind: 'idle' }),
    isReady: createAtom(false),
    startProblem: createAtom<TikTokState['startProblem']>(null),
    now: createAtom(Date.now()),
  }
}

/** When videos of an account appear that TikTok has, or that wait for it today. */
export function takenTimes(
  { jobs, timesElsewhere }: Pick<TikTokStore, 'jobs' | 'timesElsewhere'>,
  profileId: string,
): number[] {
  const own = jobs
    .get()
    .filter((job) => job.profileId === profileId && (!isFinished(job) || mayBeOnTikTok(job)))
  return [
    ...(timesElsewhere.get()[profileId] ?? []),
    ...own.flatMap(({ settings }) => scheduledAt(settings) ?? []),
  ]
}
