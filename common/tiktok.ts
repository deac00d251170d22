import { z } from 'zod'
import { flag, number, record, text } from './checks'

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

/** Names the browser folder of a profile and the proxy it goes through. */
export const profileBrowser = z.object({
  userDataDir: text,
  proxy: record<TikTokProxy>().nullable(),
})

export const uploadStartRequest = profileBrowser.extend({
  jobId: text,
  profileId: text,
  tiktokUsername: text.nullable(),
  videoPath: text,
  caption: text,
  settings: postSettings,
})
export type UploadStartRequest = z.infer<typeof uploadStartRequest>

export interface UploadResult {
  postUrl: string | null
}

export interface UploadProgress {
  jobId: string
  status: 'launching' | 'uploading' | 'posting' | 'completed' | 'failed' | 'cancelled'
  /** 0 to 100; null when unknown. */
  progress: number | null
  /** The name of the error. */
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

/** A video that is to be posted on a later day. */
export const uploadPlanEntry = z.object({
  id: text,
  /** See `dayKeyOf`. */
  day: text,
  projectId: text,
  profileId: text,
  videoPath: text,
  videoName: text,
  caption: text,
  /** As they were when the video was planned. */
  settings: postSettings,
  /** Milliseconds since the epoch. */
  createdAt: number,
})
export type UploadPlanEntry = z.infer<typeof uploadPlanEntry>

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
}

export interface TikTokLoginResult {
  username: string | null
  avatarUrl: string | null
}

export interface TikTokVerifyResult extends TikTokLoginResult {
  loggedIn: boolean
}
