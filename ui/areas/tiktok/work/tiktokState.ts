import type { FileProblem } from '../../../../common/media'
import type { UploadJob, UploadPlanEntry } from '../../../../common/tiktok'
import type { PostFields } from '../../../../common/tiktok/outcome'
import type { ComposeDraft } from './composeDraft'
import type { DraftIssue } from './schedule'
import type { TikTokProfile } from './tiktokProfiles'
import type { AccountWait } from './waits'

/** Why nothing can be posted now. */
export type StartBlocker = 'noVideos' | DraftIssue

/** What the last videos that were added to a draft came to. */
export interface AddNotice {
  profileId: string
  /** They wait for another account, or were posted to one. */
  taken: number
  /** This account is about to post them. */
  waiting: number
  /** They, or earlier versions of them, were posted before. */
  posted: number
  /** By these accounts. */
  postedBy: string[]
  /** The draft is full. */
  tooMany: number
  /** What has come from the drafts of other accounts, and can go back there. */
  moved: { id: string; from: string; place: number }[]
}

/** Why videos that are due are not posted for now. */
export interface Wait extends Omit<AccountWait, 'until' | 'pause'> {
  /** Null when all accounts wait. */
  profileId: string | null
  /** When one video is tried again, as an ISO time; null where that is up to the user. */
  until: string | null
}

/** What an account gets with the next start. */
export interface Outlook {
  count: number
  /** When the first and the last of them appear, in milliseconds since the epoch; null for at once. */
  from: number | null
  to: number | null
  /** How many other posts of the account come before. */
  behind: number
}

/** A video on its way to an account, or what has become of it. */
export interface UploadRow
  extends Pick<
      UploadJob,
      'id' | 'profileId' | 'profileLabel' | 'videoPath' | 'videoName' | 'tiktokPostUrl'
    >,
    PostFields {
  /** 0 to 100; null when unknown. */
  progress: number | null
  /** Its window has come forward, for the user to answer TikTok. */
  asksPerson: boolean
  /** When it is to be seen on TikTok, as an ISO time; null for at once. */
  appearsAt: string | null
  /** On which it appears (`dayKeyOf`). What is under way or came to nothing is listed on the day on which that happens. */
  day: string
  /** The last change, as an ISO time; null for what waits for its day. */
  updatedAt: string | null
  /** TikTok has it, and shows it later. */
  isAccepted: boolean
  /** It can be posted from its draft once more. */
  isInDraft: boolean
  /** Its account was removed here. */
  isAccountGone: boolean
  /** The file was made anew since the user has started this, and the caption is as it was. */
  isRemade: boolean
  /** It was posted before, and the user wants it once more. */
  evenPosted: boolean
}

/** What the run does at this moment. */
export type RunState =
  | { kind: 'idle' }
  | { kind: 'posting' }
  /** Nobody may post for now. `until` is an ISO time, and missing where all is up to the user. */
  | { kind: 'held'; until?: string }
  /** Other computers are to know first what is posted here. */
  | { kind: 'telling'; until: string }
  /** The next twenty videos of an account are due later. */
  | { kind: 'waiting'; until: string; completedBatches: number; totalBatches: number }

/** Where a video is already, seen from one account. */
export type VideoPlace =
  | { kind: 'free' }
  /** In the draft of this account. */
  | { kind: 'added' }
  /** Posted by this account, or by any other as an earlier version. Chosen by itself, it can be posted all the same. */
  | { kind: 'posted'; profileId: string }
  /** Only in the draft of another account, from which it moves over. */
  | { kind: 'otherDraft'; profileId: string }
  /** It is on its way already, or another account has posted it. */
  | { kind: 'taken'; profileId: string }

export interface TikTokState {
  /** False until all is known that decides on what is posted. Nothing goes out before. */
  isReady: boolean
  /** The accounts that are used for posting. */
  profiles: TikTokProfile[]
  activeProfileId: string | null
  /** One for each of `profiles`. */
  drafts: Record<string, ComposeDraft>
  /** How many videos wait for an account. */
  unassigned: number
  tabIssues: Record<string, DraftIssue | null>
  notice: AddNotice | null
  /** What is being posted and what waits, in this order, then what has ended, the latest first. */
  rows: UploadRow[]
  plan: UploadPlanEntry[]
  dailyLimit: number
  /** What each account may still post today, without what waits for it. */
  remainingByProfile: Record<string, number>
  run: RunState
  waits: Wait[]
  /** How many videos were started with another caption, audience or switches than their form has now. */
  disputed: number
  /** Something is posted, or waits to be posted today. */
  busy: boolean
  blocker: StartBlocker | null
  /** Why the last start came to nothing; the videos are still in their drafts. */
  startProblem: FileProblem | 'unknown' | null
}

export interface TikTokActions {
  setActiveProfileId(id: string): void
  /**
   * With `evenPosted`, for what the user has chosen by itself, also what the account has posted. Without an
   * account, the first one gets them as soon as there is one.
   */
  addVideos(
    profileId: string | null,
    paths: string[],
    options?: { evenPosted?: boolean },
  ): Promise<void>
  removeVideo(id: string): void
  clearVideos(profileId: string): void
  setCaption(profileId: string, caption: string): void
  /** Who turns `aiGenerated` off does so for the videos that are there; later ones may be declared again. */
  setSettings(profileId: string, changes: Partial<ComposeDraft['settings']>): void
  /** Empties all drafts. */
  resetDrafts(): void
  /** The next start leaves the videos of this account in its draft, or not. */
  setLeftOut(profileId: string, isLeftOut: boolean): void
  /** Gives the videos that wait for an account to this one, or else the same number to each. */
  assign(profileId?: string): void
  /** Gives each account the same number of the videos of this one, with its caption and settings. */
  shareOut(profileId: string): void
  /** The caption and the interval of this account hold for all. */
  copyToAll(profileId: string): void
  /** What was last added to an account goes back to those that had it before. */
  undoMove(): void

  /**
   * Posts what is in the drafts, today or as soon as the accounts may. It can be called at any time. Videos that
   * have come back keep what they were started with, unless the form is to hold for all.
   */
  start(options?: { asInForm?: boolean }): Promise<void>
  /** Tries at once with one video; without an account, where all wait. */
  tryAgain(profileId: string | null): void
  /** All that waits for today goes back to the drafts, and what is just posted, if it isn't too late. */
  cancelAll(): void
  /** Of one video that waits or is planned. It stays in the list and can be posted again. */
  cancelVideo(id: string): void
  /** Of several, such as a whole day: they go back to their drafts. */
  cancelVideos(ids: string[]): void
  /** The same for what waits at these places and was to be replaced, but for files that were made. */
  takeBackOld(missing: string[], made: string[]): void
  /** Posts a video after all, as it was to be posted: one that was cancelled, or is missing on TikTok. */
  requeue(id: string): void
}
