import { z } from 'zod'
import { record, text } from './checks'

/** Fields besides these reach the browser launch unchanged. */
export interface TikTokProxy {
  server: string
  timezone?: string
  [field: string]: unknown
}

export interface PostSettings {
  whenToPost: { kind: 'now' } | { kind: 'schedule'; dateISO: string }
  whoCanWatch: 'everyone' | 'friends' | 'only_you'
  allowComment: boolean
  allowReuse: boolean
  discloseContent: boolean
  aiGenerated: boolean
  /** The time between two posts. */
  scheduleIntervalMinutes: number
}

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
  settings: record<PostSettings>(),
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
export interface UploadPlanEntry {
  id: string
  /** The local date, as YYYY-MM-DD. */
  day: string
  projectId: string
  profileId: string
  videoPath: string
  videoName: string
  caption: string
  /** Milliseconds since the epoch. */
  createdAt: number
}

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
}

export interface TikTokLoginResult {
  username: string | null
  avatarUrl: string | null
}

export interface TikTokVerifyResult extends TikTokLoginResult {
  loggedIn: boolean
}
