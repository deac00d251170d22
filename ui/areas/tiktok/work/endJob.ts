import type { UploadJob } from '../../../../common/tiktok'
import { invokeNotifyShow, invokeTiktokPlanAdd } from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { trackFlowCheckpoint } from '../../../online/trackFlow'
import { planLater } from './dealOut'
import { isFinished, isQueued, withJobChange, withoutJobs } from './jobList'
import { rememberPostedVideo } from './postedVideos'
import type { PostEnd, UploadErrorCode } from './postJob'
import { returnVideos } from './returnVideos'
import { updateProfile } from './tiktokProfiles'
import { planContext, readQuota, type TikTokStore } from './tiktokStore'

const MOST_RETRIES = 3
const FIRST_COOLDOWN_MS = 30_000

/** TikTok wants none of the video itself, or another account has it. */
const isOfVideo = (code: UploadErrorCode, reason: string | null) =>
  code === 'TikTokCopyrightBlocked' || code === 'PostedElsewhere' || reason === 'VIDEO_REFUSED'

/** Notes what became of a job, and where its video goes on. Answers how long the next one has to wait. */
export async function endJob(store: TikTokStore, id: string, end: PostEnd): Promise<number> {
  const job = store.jobs.get().find((job) => job.id === id)
  if (!job) return 0
  const change = (changes: Partial<UploadJob>) =>
    store.jobs.set((jobs) => withJobChange(jobs, id, changes))
  track(end)

  if (end.kind === 'posted' || end.code === 'InterruptedAfterPost') {
    rememberPostedVideo(job)
    countPost(store, job)
    change(
      end.kind === 'posted'
        ? { status: 'completed', errorCode: null, errorReason: null, tiktokPostUrl: end.postUrl }
        : { status: 'failed', errorCode: end.code, errorReason: null },
    )
    return 0
  }

  const { code, reason: errorReason } = end
  if (job.isCancelled) {
    change({ status: 'cancelled', errorCode: null, backInDraft: 'unsaved' })
  } else if (code === 'TikTokRateLimited' && job.retries < MOST_RETRIES) {
    change({ status: 'queued', errorCode: code, retries: job.retries + 1 })
    return Math.random() * FIRST_COOLDOWN_MS * 2 ** job.retries
  } else if (code === 'TikTokDailyLimitReached' && (await planRest(store, job))) {
    return 0
  } else {
    const backInDraft = isOfVideo(code, errorReason) ? undefined : 'unsaved'
    change({ status: 'failed', errorCode: code, errorReason, backInDraft })
    if (code === 'TikTokLoginExpired') endSession(store, job)
  }
  inBackground(returnVideos(store))
  return 0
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
  const rest = jobs.get().filter((job) => job.profileId === profileId && !isFinished(job))
  try {
    plan.set(await invokeTiktokPlanAdd(planLater(rest, planContext(store))))
  } catch (error) {
    logError(`[tiktok:plan] ${describeError(error)}`)
    return false
  }
  const ids = new Set(plan.get().map((entry) => entry.id))
  jobs.set((all) => withoutJobs(all, ids))
  return ids.has(id)
}

/** The other videos of the account would only fail as well. */
function endSession({ jobs }: TikTokStore, { profileId, profileLabel }: UploadJob) {
  updateProfile(profileId, { loginStatus: 'expired' })
  for (const job of jobs.get()) {
    if (job.profileId !== profileId || !isQueued(job)) continue
    const errorCode: UploadErrorCode = 'TikTokLoginExpired'
    jobs.set((all) =>
      withJobChange(all, job.id, { status: 'cancelled', errorCode, backInDraft: 'unsaved' }),
    )
  }
  const account = { account: profileLabel }
  const title = i18n.t('tiktok.uploader.sessionExpired.notifyTitle', account)
  const body = i18n.t('tiktok.uploader.sessionExpired.notifyBody', account)
  inBackground(invokeNotifyShow(title, body))
}

function track(end: PostEnd) {
  if (end.kind === 'posted') trackFlowCheckpoint('tiktok_upload', 'completed')
  else if (end.code === 'TikTokAborted') {
    trackFlowCheckpoint('tiktok_upload', 'abandoned', { via: 'cancel' })
  } else if (end.code !== 'TikTokRateLimited') {
    trackFlowCheckpoint('tiktok_upload', 'failed', { reason: end.code })
  }
}
