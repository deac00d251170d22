import type { AffiliateProduct } from '../common/affiliate'
import { UNLIMITED_THRESHOLD } from '../common/online'
import type { AppConfigState } from './appConfig'
import type { DeviceLogin } from './deviceLogins'
import type { DriveState } from './drive'
import type { NotificationsState } from './notifications'
import type { PushSession } from './pushSender'
import type { CollaboratorsState } from './referrals/collaborators'
import type { ReferralsState } from './referrals/referrals'
import type { Report } from './reports'
import { randomText, type UserState } from './session'
import type { TeamsState } from './teams'
import type { TelemetryState } from './telemetry'
import type { ClaimedPost } from './tiktok/accountCap'
import type { SiteState } from './tiktok/siteState'
import type { KeptTemplate } from './titleTemplates'
import type { VoiceState } from './voice/voice'

/** What belongs to one user. */
export interface Account
  extends UserState,
    AppConfigState,
    TeamsState,
    NotificationsState,
    TelemetryState,
    DriveState,
    VoiceState,
    ReferralsState,
    CollaboratorsState {}

/** All that the service keeps: plain data, in which requests replace what they change. */
export interface ServiceState {
  /** The one that signed in last comes first. */
  accounts: Account[]
  sessions: PushSession[]
  deviceLogins: DeviceLogin[]
  /** The latest ones last. */
  reports: Report[]
  /** The latest ones first. */
  titleTemplates: KeptTemplate[]
  /** Of all users, for a TikTok account may be posted to by several. */
  tiktokClaims: ClaimedPost[]
  tiktokSite: SiteState
  affiliateProducts: AffiliateProduct[]
}

export const emptyState = (): ServiceState => ({
  accounts: [],
  sessions: [],
  deviceLogins: [],
  reports: [],
  titleTemplates: [],
  tiktokClaims: [],
  tiktokSite: { key: randomText().slice(0, 32), signIns: [], posts: [] },
  affiliateProducts: [],
})

export const newAccount = (name: string, email = ''): Account => ({
  user: {
    id: crypto.randomUUID(),
    name,
    email,
    image: null,
    createdAt: new Date().toISOString(),
  },
  appConfig: { communityUrl: null, zaloGroupUrl: null, phone: null, tutorialSeen: false },
  featureFlags: {},
  teams: [{ teamId: crypto.randomUUID(), name, role: 'owner', isActive: true }],
  notifications: [],
  telemetryEvents: [],
  usagePings: [],
  driveAccount: null,
  driveItems: [],
  driveFiles: [],
  driveUploads: [],
  voiceCredits: UNLIMITED_THRESHOLD, // nothing is sold here
  voiceJobs: [],
  voiceUploads: [],
  voiceLibrary: [],
  referralCode: '',
  earlierCodes: [],
  referrerId: null,
  shopUrl: '',
  sales: [],
  application: null,
  membership: null,
  invites: [],
  commissions: [],
  payouts: [],
})
