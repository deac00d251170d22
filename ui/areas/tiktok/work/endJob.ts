/*
 * Decides what follows when an upload attempt ends. A video that is out, or may be, is remembered
 * and counted against the day's quota; other endings put the job back in the queue, move it to a
 * later day, or finish it and send its video back towards the drafts. Failures that concern more
 * than the video become holds, which a later successful post of the account lifts. The user is
 * notified of new holds and of an expired login.
 */
import type { UploadJob } from '../../../../common/tiktok'
import { outcomeOf, type UploadErrorCode } from '../../../../common/tiktok/outcome'
import { invokeNotifyShow, invokeTiktokPlanAdd } from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { changeEach, withChanges } from '../../../kit/changes'
import { trackFlowCheckpoint } from '../../../online/trackFlow'
import { planLater } from './dealOut'
import { failureText } from './failures'
import { isFinished, isQueued, withJobChange, withoutJobs } from './jobList'
import { rememberPostedVideo } from './postedVideos'
import type { PostEnd } from './postJob'
import { returnVideos } from './returnVideos'
import { findProfile, profileDisplayName, updateProfile } from './tiktokProfiles'
import { planContext, readQuota, type TikTokStore, takenTimes } from './tiktokStore'
import { type Hold, isUnclear, mayBeOfVideo, newsIn, withFailure, withoutHolds } from './waits'

/** Notes what became of a job, where its video goes on, and who has to wait. */
export async function endJob(store: TikTokStore, id: string, end: PostEnd): Promise<void> {
  const job = store.jobs.get().find((job) => job.id === id)
  if (!job || isFinished(job)) return // cancelled before it began
  const change = (changes: Partial<UploadJob>) =>
    store.jobs.set((jobs) => withJobChange(jobs, id, changes))

  // A post interrupted after it was sent may well be online. It fails, but is remembered and
  // counted like a posted one, and it returns before `returnVideos`, so that it isn't offered for
  // posting again.
  if (end.kind === 'posted' || end.code === 'InterruptedAfterPost') {
    track(end)
    rememberPostedVideo({ ...job, updatedAt: new Date().toISOString() }, store.project.id)
    countPost(store, job)
    change(
      end.kind === 'posted'
        ? { status: 'completed', errorCode: null, errorReason: null, tiktokPostUrl: end.postUrl }
        : { status: 'failed', errorCode: end.code, errorReason: null },
    )
    // Only a confirmed post shows that the account works; an interrupted one doesn't.
    if (end.kind === 'posted') letOthersGo(store, job)
    return
  }

  const { code: errorCode, reason: errorReason } = end
  // Only failures that may be the video's own count as tries. Waiting for a login or a drive
  // should not use them up.
  const retries = mayBeOfVideo(errorCode) ? job.retries + 1 : job.retries
  // The order of the cases matters. Cancelling comes first, so that a cancelled job is neither
  // planned nor queued again. If planning fails at the daily limit, the job goes on to the cases
  // below.
  if (job.isCancelled) {
    change({ status: 'cancelled', errorCode: null, backInDraft: 'unsaved' })
  } else if (errorCode === 'TikTokDailyLimitReached' && (await planRest(store, job))) {
    return
  } else if (errorCode === 'TikTokLoginExpired' || mustWait(store, job, end)) {
    // The job is queued again but keeps its error, which says why it waits. Nothing is tracked, as
    // the job hasn't ended.
    change({ status: 'queued', errorCode, errorReason, retries })
    if (errorCode === 'TikTokLoginExpired') endSession(job)
    return
  } else {
    // `mustWait` has put the blame on this video by now, so an unclear code without a reason is
    // replaced by one that says so.
    const isOnlyThis = isUnclear(errorCode) && errorReason === null
    const ownCode: UploadErrorCode = isOnlyThis ? 'VideoNotTaken' : errorCode
    const ended = { status: 'failed', errorCode: ownCode, errorReason } as const
    const goesBack = outcomeOf(ended) === 'backInDraft'
    change({ ...ended, backInDraft: goesBack ? 'unsaved' : undefined })
  }
  track(end)
  inBackground(returnVideos(store))
}

/** Nothing keeps them any more. What has failed before among them is tried once more. */
function letOthersGo({ jobs, holds }: TikTokStore, { profileId }: UploadJob) {
  // Jobs with `retries` above 0 have failed before, perhaps through their own fault, so they get a
  // single further try. Those at 0 are left as they are.
  holds.set((all) => withoutHolds(all, profileId))
  jobs.set((all) =>
    changeEach(all, (job) =>
      job.profileId === profileId && isQueued(job) && job.retries > 0
        ? withChanges(job, { isLastTry: true })
        : job,
    ),
  )
}

/** False where the failure is the video's own. */
function mustWait({ holds }: TikTokStore, job: UploadJob, end: Pick<Hold, 'code' | 'reason'>) {
  const before = holds.get()
  const after = withFailure(before, job, end)
  if (!after) return false
  holds.set(after)
  // Only what is new against the holds before is told. Further jobs that fail for the same cause
  // don't have to repeat the message.
  const news = newsIn(before, after)
  if (news) tellWait(...news)
  return true
}

function tellWait(who: string, { code, reason }: Hold) {
  const profile = findProfile(who)
  // `who` need not be an account. If no profile is found, the title speaks of all of them.
  const title = profile
    ? i18n.t('tiktok.uploader.wait.notifyAccount', { account: profileDisplayName(profile) })
    : i18n.t('tiktok.uploader.wait.notifyAll')
  inBackground(invokeNotifyShow(title, failureText(i18n.t, code, reason)))
}

/** At once, as the service may take long to say so. */
function countPost(store: TikTokStore, { profileId }: UploadJob) {
  store.quota.set(({ limit, posted }) => ({
    limit,
    posted: { ...posted, [profileId]: (posted[profileId] ?? 0) + 1 },
  }))
  inBackground(readQuota(store))
}

/** All that the account has left goes out on later days. False when the plan doesn't take the job. */
async function planRest(store: TikTokStore, { id, profileId }: UploadJob) {
  const { jobs, plan } = store
  // Includes the job that has just hit the limit, since it isn't finished yet.
  const rest = jobs.get().filter((job) => job.profileId === profileId && !isFinished(job))
  try {
    const taken = takenTimes(store, profileId)
    plan.set(await invokeTiktokPlanAdd(planLater(rest, taken, planContext(store))))
  } catch (error) {
    logError(`[tiktok:plan] ${describeError(error)}`)
    return false
  }
  // Jobs leave the list only if the plan that came back holds them, so none is lost. `planLater`
  // skips a post for which it finds no open day; if that is this job, the result is false and
  // `endJob` treats it as a failure.
  const ids = new Set(plan.get().map((entry) => entry.id))
  jobs.set((all) => withoutJobs(all, ids))
  return ids.has(id)
}

/** The videos of the account wait until the user has signed in again, who is told once. */
function endSession({ profileId, profileLabel }: UploadJob) {
  const profile = findProfile(profileId)
  if (!profile || profile.loginStatus === 'expired') return
  // Set before the notification, so the next job that fails on the same login returns above and
  // stays silent.
  updateProfile(profileId, { loginStatus: 'expired' })
  const account = { account: profileLabel }
  const title = i18n.t('tiktok.uploader.sessionExpired.notifyTitle', account)
  const body = i18n.t('tiktok.uploader.sessionExpired.notifyBody', account)
  inBackground(invokeNotifyShow(title, body))
}

/**
 * Called only when a job is over. One that waits twice and is then posted counts once, as
 * completed.
 */
function track(end: PostEnd) {
  if (end.kind === 'posted') trackFlowCheckpoint('tiktok_upload', 'completed')
  else if (end.code === 'TikTokAborted') {
    trackFlowCheckpoint('tiktok_upload', 'abandoned', { via: 'cancel' })
  } else {
    trackFlowCheckpoint('tiktok_upload', 'failed', { reason: end.code })
  }
}
