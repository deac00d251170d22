import type { UploadJob } from '../../../../common/tiktok'
import type { UploadErrorCode } from '../../../../common/tiktok/outcome'
import { invokeFsExists, invokeTiktokSiteAnswers } from '../../../client/ipcClient'
import { isHeldFile } from './heldFiles'
import { currentOf, isHeldUp, isQueued } from './jobList'
import { findProfile, isProfileEnabled } from './tiktokProfiles'

/** Stands for all accounts. */
export const EVERYBODY = ''

/** Why an account, or everybody, gets no video for now. One video is tried again, ever more rarely. */
export interface Hold {
  code: UploadErrorCode
  /** A `FileProblem`. */
  reason: string | null
  /** How often it has come in a row. */
  tries: number
  /** Of the last video that failed so. */
  profileId: string
  /** When it is tried again, in milliseconds since the epoch. */
  until: number
  /** How long that is from the last try. */
  pause: number
  /** The user has asked for that, and is there. */
  isAsked: boolean
}

/** By accounts. */
export type Holds = Readonly<Record<string, Hold>>

interface Rule {
  /** Who has to wait. Where that is unclear, a second video decides. */
  who: 'account' | 'everybody' | 'unclear'
  /** The pause before the next try, which doubles up to the longest. */
  first: number
  longest?: number
  /** The try in a row of which the user is told: what soon passes by itself is not worth it. */
  toldAt?: number
  /** Though it seems to be the account's, others of it may do better, and are tried first. */
  mayBeOfVideo?: boolean
}

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE

/** Where a failure concerns the video alone, nobody waits for it. */
const RULES: Record<UploadErrorCode, Rule | 'video'> = {
  // Whether these two have passed is asked much more often, without a browser.
  TikTokOffline: { who: 'everybody', first: MINUTE, longest: 15 * MINUTE, toldAt: 2 },
  ProjectAway: { who: 'everybody', first: MINUTE, longest: 15 * MINUTE, toldAt: 2 },
  DriveAway: { who: 'unclear', first: MINUTE, longest: 15 * MINUTE },
  DiskFull: { who: 'everybody', first: MINUTE, longest: 15 * MINUTE },
  // As while the browser is being updated.
  TikTokRuntimeMissing: { who: 'everybody', first: 10 * SECOND, longest: 10 * MINUTE, toldAt: 4 },
  TikTokLaunchFailed: { who: 'unclear', first: 10 * SECOND, longest: 10 * MINUTE, toldAt: 5 },
  TikTokUploadFailed: { who: 'unclear', first: MINUTE },
  TikTokBrowserClosed: { who: 'unclear', first: MINUTE },
  TikTokPageChanged: { who: 'unclear', first: 30 * MINUTE },
  TikTokScheduleNotApplied: { who: 'unclear', first: 30 * MINUTE },
  TikTokProfileLocked: { who: 'account', first: 5 * SECOND, longest: MINUTE, toldAt: 10 },
  TikTokRateLimited: { who: 'account', first: 30 * SECOND },
  TikTokProxyError: { who: 'account', first: MINUTE },
  TikTokPersonNeeded: { who: 'account', first: 5 * MINUTE, mayBeOfVideo: true },
  TikTokAccountPrivate: { who: 'account', first: 15 * MINUTE, mayBeOfVideo: true },
  // The account waits until the user has signed in again, as its profile says.
  TikTokLoginExpired: 'video',
  // What the account has left is planned for later days.
  TikTokDailyLimitReached: 'video',
  TikTokAborted: 'video',
  TikTokCopyrightBlocked: 'video',
  VideoNotTaken: 'video',
  InterruptedAfterPost: 'video',
  PostedElsewhere: 'video',
  PostedAlready: 'video',
  WaitsElsewhere: 'video',
  StartedElsewhere: 'video',
  TakenElsewhere: 'video',
}

export const isUploadErrorCode = (code: string | null): code is UploadErrorCode =>
  code !== null && Object.hasOwn(RULES, code)

const LONGEST_PAUSE = 4 * HOUR

function ruleOf(code: UploadErrorCode): Rule | undefined {
  const rule = RULES[code]
  return rule === 'video' ? undefined : rule
}

export const isUnclear = (code: UploadErrorCode): boolean => ruleOf(code)?.who === 'unclear'

/** Others of the account may do better, and are tried first. */
export const mayBeOfVideo = (code: UploadErrorCode): boolean =>
  isUnclear(code) || ruleOf(code)?.mayBeOfVideo === true

/** Who waits after a failure; null where it is the video's own. */
export function withFailure(
  holds: Holds,
  { profileId, isLastTry }: UploadJob,
  { code, reason }: Pick<Hold, 'code' | 'reason'>,
  now = Date.now(),
): Holds | null {
  const rule = ruleOf(code)
  const isOfFile = code === 'TikTokUploadFailed' && reason !== null && reason !== 'FILE_IN_USE'
  if (!rule || isOfFile || (rule.who === 'unclear' && isLastTry)) return null
  const holdOf = (who: string): Hold => {
    const before = holds[who]
    const isInRow = before !== undefined && ruleOf(before.code)?.who === rule.who
    const tries = isInRow ? before.tries + 1 : 1
    const pause = pauseAfter(rule, tries)
    return { code, reason, tries, profileId, until: now + pause, pause, isAsked: false }
  }
  return {
    ...holds,
    ...(rule.who !== 'everybody' && { [profileId]: holdOf(profileId) }),
    ...(rule.who !== 'account' && { [EVERYBODY]: holdOf(EVERYBODY) }),
  }
}

/**
 * A wait that is longer than it began comes from a clock that was wrong for a while. `now` may be that of the last
 * look.
 */
const isOver = ({ until, pause }: Hold, now: number) => until <= now || until - now > pause + MINUTE

/** What was waited for when the application ended. It is tried again at once, and the user knows of it. */
export const holdsFrom = (jobs: UploadJob[]): Holds =>
  jobs.filter(isHeldUp).reduce<Holds>((holds, job) => {
    const { errorCode: code, errorReason: reason } = job
    return (isUploadErrorCode(code) && withFailure(holds, job, { code, reason }, 0)) || holds
  }, {})

/** The first failure of an unclear kind lets everybody go on. */
function pauseAfter({ who, first, longest = LONGEST_PAUSE }: Rule, tries: number) {
  const doublings = tries - (who === 'unclear' ? 2 : 1)
  if (doublings < 0) return 0
  return Math.min(longest, first * 2 ** doublings) * (0.5 + Math.random() / 2)
}

/** A video was posted, so that nothing keeps the others of its account. */
export function withoutHolds(holds: Holds, profileId: string): Holds {
  const { [EVERYBODY]: _, [profileId]: _own, ...others } = holds
  return Object.keys(others).length === Object.keys(holds).length ? holds : others
}

/** Has one video tried now. Where all wait, their accounts may have been held for the same failure. */
export const withNextTry = (holds: Holds, who: string, isAsked: boolean): Holds =>
  Object.fromEntries(
    Object.entries(holds).map(([held, hold]) => {
      const isMeant = held === who || (who === EVERYBODY && isUnclear(hold.code))
      return [held, isMeant ? { ...hold, until: 0, isAsked } : hold]
    }),
  )

/** What the user is to be told once: that all wait, or that an account does. */
export function newsIn(before: Holds, holds: Holds): [who: string, hold: Hold] | undefined {
  const isNews = ([who, { code, tries, until }]: [string, Hold]) => {
    const { who: concerned, toldAt = concerned === 'unclear' ? 2 : 1 } = ruleOf(code) ?? {}
    return holds[who] !== before[who] && tries === toldAt && until > Date.now()
  }
  const news = Object.entries(holds).filter(isNews)
  return news.find(([who]) => who === EVERYBODY) ?? (waitOfAll(holds) ? undefined : news[0])
}

/** The times are infinite where it is up to the user. */
export interface AccountWait extends Pick<Hold, 'reason' | 'until' | 'pause'> {
  code: UploadErrorCode | 'AccountOff' | 'AccountRemoved'
}

/** Why one account gets no video at this moment; null when it may. */
export function waitOf(holds: Holds, profileId: string, now = Date.now()): AccountWait | null {
  const profile = findProfile(profileId)
  const forUser = (code: AccountWait['code']) => ({
    code,
    reason: null,
    until: Infinity,
    pause: Infinity,
  })
  if (!profile) return forUser('AccountRemoved')
  if (!isProfileEnabled(profile)) return forUser('AccountOff')
  if (profile.loginStatus === 'expired' || profile.loginStatus === 'never') {
    return forUser('TikTokLoginExpired')
  }
  const hold = holds[profileId]
  return hold && !isOver(hold, now) ? hold : null
}

/** Asked before a video is taken from the queue or the plan. */
export const mayPost = (holds: Holds, profileId: string): boolean =>
  waitOf(holds, profileId) === null

/** What keeps everybody at this moment. */
export const waitOfAll = ({ [EVERYBODY]: hold }: Holds, now = Date.now()): Hold | null =>
  hold && !isOver(hold, now) ? hold : null

/**
 * What is posted next of what may be. After a failure that may be due to one account or one video, another one is
 * tried.
 */
export function nextOf(
  jobs: UploadJob[],
  holds: Holds,
  mayBegin: (job: UploadJob) => boolean,
): UploadJob | undefined {
  const current = currentOf(jobs)
  if (current || waitOfAll(holds)) return current
  const ready = jobs.filter(
    (job) =>
      isQueued(job) && mayPost(holds, job.profileId) && !isHeldFile(job.videoPath) && mayBegin(job),
  )
  const doubted = holds[EVERYBODY]?.profileId
  const firsts = ready.filter(({ profileId, retries }) =>
    ready.every((job) => job.profileId !== profileId || job.retries >= retries),
  )
  return firsts.find(({ profileId }) => profileId !== doubted) ?? firsts[0]
}

/** Whether what everybody waits for has passed, as far as that can be told without a browser. */
export async function hasPassed({ code }: Hold, projectDir: string): Promise<boolean> {
  if (code === 'TikTokOffline') return invokeTiktokSiteAnswers().catch(() => false)
  return code === 'ProjectAway' && invokeFsExists(projectDir).catch(() => false)
}
