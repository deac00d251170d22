import { z } from 'zod'
import { flag, maybe, number, record, text, textOrNull } from './checks'

/** Fields besides these reach the browser launch unchanged. */
export interface TikTokProxy {
  server: string
  timezone?: string
  [field: string]: unknown
}

/** How one video is posted. */
export const postSettings = z.object({
  whenToPost: z.discriminatedUnion('kind', [
    z.object({ kind: z.literal('now') }),
    z.object({ kind: z.literal('schedule'), dateISO: z.iso.datetime() }),
  ]),
  whoCanWatch: z.enum(['everyone', 'friends', 'only_you']),
  allowComment: flag,
  allowReuse: flag,
  discloseContent: flag,
  aiGenerated: flag,
  /** The time between two posts. */
  scheduleIntervalMinutes: number,
})
export type PostSettings = z.infer<typeof postSettings>

/** TikTok takes times of whole five minutes. */
const MINUTE_STEP = 5

/** What a new draft begins with: for everybody, an hour from now. */
export function defaultPostSettings(now = new Date()): PostSettings {
  const first = new Date(now)
  first.setHours(now.getHours() + 1, Math.ceil(now.getMinutes() / MINUTE_STEP) * MINUTE_STEP, 0, 0)
  return {
    whenToPost: { kind: 'schedule', dateISO: first.toISOString() },
    whoCanWatch: 'everyone',
    allowComment: true,
    allowReuse: true,
    discloseContent: false,
    aiGenerated: false,
    scheduleIntervalMinutes: 15,
  }
}

/** More than that, and TikTok may take the account for a machine. */
export const MAX_POSTS_PER_PROFILE_PER_DAY = 20

/** The local date, as YYYY-MM-DD; by it posts are counted and planned. */
export const dayKeyOf = (date: Date) =>
  [
    String(date.getFullYear()).padStart(4, '0'),
    ...[date.getMonth() + 1, date.getDate()].map((part) => String(part).padStart(2, '0')),
  ].join('-')

/** Lets the host call the online service as the signed-in user. */
export const apiSession = z.object({
  /** Empty when nobody is signed in. */
  token: text,
  apiBaseUrl: text,
})
export type ApiSession = z.infer<typeof apiSession>

/** A TikTok account that the application may post to, from any project. */
export const tiktokProfile = z.object({
  id: text,
  /** Shown while no user name is known; else the one that was last known. */
  label: text,
  /** Where the browser keeps the account's sign-in. */
  userDataDir: text,
  /** An ISO time, as is `lastVerifiedAt`. */
  createdAt: text,
  proxy: z.looseObject({ server: text, timezone: maybe(text) }).nullable(),
  /** What was last learnt of the sign-in. */
  loginStatus: z.enum(['never', 'ok', 'expired', 'unknown']),
  /** Without "@". The user may change it on TikTok. */
  username: textOrNull,
  /** TikTok's own number of the account, which stays. */
  userId: maybe(text),
  avatarUrl: textOrNull,
  lastVerifiedAt: textOrNull,
  /** The browser that the folder belongs to. */
  engine: text.catch(''),
  enabled: maybe(flag),
})
export type TikTokProfile = z.infer<typeof tiktokProfile>

/** Names the browser folder of a profile and the proxy it goes through. */
export const profileBrowser = z.object({
  userDataDir: text,
  proxy: record<TikTokProxy>().nullable(),
})

export const uploadStartRequest = profileBrowser.extend({
  jobId: text,
  profileId: text,
  tiktokUsername: text.nullable(),
  /** Where it is known, it decides whether the right account is signed in. */
  tiktokUserId: text.optional(),
  videoPath: text,
  caption: text,
  settings: postSettings,
  /** No window comes forward: nobody came to it the last time. */
  isQuiet: flag.optional(),
})
export type UploadStartRequest = z.infer<typeof uploadStartRequest>

/** What TikTok's page says of the account that is signed in. */
export interface TikTokAccount {
  username: string
  userId?: string
}

export interface UploadResult {
  postUrl: string | null
  account?: TikTokAccount
}

export interface UploadProgress {
  jobId: string
  status: 'launching' | 'uploading' | 'posting' | 'completed' | 'failed' | 'cancelled'
  /** 0 to 100; null when unknown. */
  progress: number | null
  /** The name of the error. `TikTokPersonNeeded` while its window has come forward for the user. */
  errorCode: string | null
}

/** The last that is known of an upload, kept across restarts. */
export interface UploadLedgerEntry {
  phase: 'post_clicked' | 'completed' | 'failed' | 'cancelled'
  postUrl: string | null
  /** Milliseconds since the epoch. */
  updatedAt: number
}

export interface UploadJobStates {
  /** The ids of the jobs that are running. */
  active: string[]
  /** By job id. */
  ledger: Record<string, UploadLedgerEntry>
}

/** One post of a video. It has its id from the draft on, which tells it from any other post. */
export const uploadPost = z.object({
  id: text,
  profileId: text,
  videoPath: text,
  videoName: text,
  /** As it is posted. */
  caption: text,
  /** With the time at which this one video appears. */
  settings: postSettings,
  /** Its place among the videos of the form, from 1, for which "{index}" stands. */
  position: maybe(number),
  /** The file as it was when the user started this (`drive:source_key`). */
  startedKey: maybe(text),
  /** When that was, in milliseconds since the epoch. The fraction tells two starts of one moment apart. */
  startedAt: maybe(number),
  /** The user wants it posted once more. */
  evenPosted: maybe(flag),
})
export type Post = z.infer<typeof uploadPost>

/** Where a video went. */
export const postedVideo = z.object({
  profileId: text,
  projectId: textOrNull,
  /** Milliseconds since the epoch. */
  postedAt: number.catch(0),
})
export type PostedVideo = z.infer<typeof postedVideo>
/** By the files' names, sizes and times (`drive:source_key`). */
export type PostedVideos = Record<string, PostedVideo>

/** A video that a computer has started from a project. */
export const startedVideo = z.object({
  /** That of the post (`startedAt`), or when it came back. */
  at: number,
  /** The file (`drive:source_key`), for when it is added once more. */
  key: maybe(text),
  /** The user name of the account that it is for. */
  username: maybe(text),
  /** Where it has got. One that is back in its draft may be started again. */
  stage: z.enum(['waiting', 'underWay', 'posted', 'back']),
})
export type StartedVideo = z.infer<typeof startedVideo>
/** By the ids that videos have in their drafts. */
export type StartedVideos = Readonly<Record<string, StartedVideo>>

/** What was started from a project, on any computer. */
export interface StartedOnComputers {
  /** The one that this is. */
  here: string
  /** By computers. Those that have never opened the project are missing. */
  videos: Readonly<Record<string, StartedVideos>>
  /** Another one has opened it lately, and may do so again. */
  isShared: boolean
  /** What another one has noted can't be read at this moment. */
  isUnread: boolean
  /** What earlier versions have noted, in one file for all computers. */
  earlier: StartedVideos
}

/** A video that is to be posted on a later day. */
export const uploadPlanEntry = uploadPost.extend({
  /** See `dayKeyOf`. */
  day: text,
  projectId: text,
  /** Milliseconds since the epoch. It is planned anew on each day on which it still has to wait. */
  createdAt: number,
})
export type UploadPlanEntry = z.infer<typeof uploadPlanEntry>

/** A video that is posted as soon as its turn comes, or what has become of it. */
export const uploadJob = uploadPost.extend({
  /** What the account was called. */
  profileLabel: text,
  /** Its place among the videos that the account got that day. */
  videoIndex: number,
  status: z.enum([
    'queued',
    'launching',
    'uploading',
    'posting',
    'completed',
    'failed',
    'cancelled',
  ]),
  /** Why it has failed or waits: an `UploadErrorCode`. Later versions may store others. */
  errorCode: textOrNull,
  /** The failure's reason, such as a full disk. */
  errorReason: textOrNull,
  tiktokPostUrl: textOrNull,
  /** By it the file is known when it was posted; null before its turn. */
  sourceKey: textOrNull,
  /** How often it has failed for what may be its own fault, or not. */
  retries: number.catch(0),
  /** Others of its account were posted since. So the next such failure is its own. */
  isLastTry: maybe(flag),
  /** The user has cancelled it while it was being posted, which may have been too late. */
  isCancelled: maybe(flag),
  /** It goes on from its draft, once that is saved. Otherwise the video is only here. */
  backInDraft: maybe(z.enum(['unsaved', 'saved'])),
  /** An ISO time. */
  updatedAt: text,
})
export type UploadJob = z.infer<typeof uploadJob>

export interface QuotaAccount {
  profileId: string
  username: string | null
}

export interface DailyQuota {
  /** How many videos a profile may post in a day. */
  limit: number
  /** Posts made today, by profile id. */
  posted: Record<string, number>
}

export interface TikTokRuntimeStatus {
  ready: boolean
  /** Where the browser was found. */
  path: string | null
  version: string | null
  /** Posts reach no TikTok, but what stands in for it on this computer. */
  standIn: boolean
  /** Without it, nobody can sign in. */
  hasDisplay: boolean
}

export interface TikTokLoginResult {
  username: string | null
  userId?: string
  avatarUrl: string | null
}

export interface TikTokVerifyResult extends TikTokLoginResult {
  loggedIn: boolean
}
