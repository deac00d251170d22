import { fileProblemIn } from '../../../../common/errors'
import type { UploadJob } from '../../../../common/tiktok'
import { invokeTiktokUploadCancel } from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { type DraftVideo, emptyDraft, withVideos } from './composeDraft'
import { atFreeTime, interleaveByProfile, splitTodayAndPlan } from './dealOut'
import { measure } from './draftActions'
import { currentOf, idsOf, isQueued, withJobChange } from './jobList'
import { cancelWaiting, enqueue, planVideos } from './moveVideos'
import { sourceKeyOf } from './postedVideos'
import { takeBack } from './returnVideos'
import { stateOf } from './stateOf'
import { findProfile } from './tiktokProfiles'
import type { TikTokActions } from './tiktokState'
import { planContext, remainingOf, type TikTokStore, takenTimes } from './tiktokStore'
import { noticeOf, refusalOf, videoPlace } from './videoPlace'

type RunActions = Pick<
  TikTokActions,
  'start' | 'cancelAll' | 'cancelVideo' | 'cancelVideos' | 'requeue'
>

/** `send` tells the queue what has changed. */
export function runActionsOn(
  store: TikTokStore,
  send: (event: { type: 'START' } | { type: 'CANCEL_ALL' }) => void,
): RunActions {
  const { jobs, drafts, notice, startProblem } = store

  /** One at a time, for the videos are in their drafts until the disk has them in the queue. */
  let isStarting = false
  async function begin(work: () => Promise<void>) {
    if (isStarting || !store.isReady.get()) return
    isStarting = true
    startProblem.set(null)
    try {
      await work()
      send({ type: 'START' })
    } catch (error) {
      logError(`[tiktok:start] ${describeError(error)}`)
      startProblem.set(fileProblemIn(error) ?? 'unknown')
    } finally {
      isStarting = false
    }
  }

  return {
    start: () =>
      begin(async () => {
        await lookAtNew(store)
        const { planned, jobs } = dealOutDrafts(store)
        await planVideos(store, planned)
        await enqueue(store, jobs)
      }),

    cancelAll() {
      const current = currentOf(jobs.get())
      if (current) {
        jobs.set((all) => withJobChange(all, current.id, { isCancelled: true }))
        inBackground(invokeTiktokUploadCancel(current.id))
      }
      inBackground(takeBack(store, idsOf(jobs.get().filter(isQueued))))
      send({ type: 'CANCEL_ALL' })
    },
    cancelVideo: (id) => inBackground(cancelWaiting(store, [id])),
    cancelVideos: (ids) => inBackground(takeBack(store, ids)),

    requeue: (id) =>
      begin(async () => {
        const job = jobs.get().find((job) => job.id === id && job.status === 'cancelled')
        if (!job || !findProfile(job.profileId) || remainingOf(store, job.profileId) === 0) return
        const { profileId, videoPath: path } = job
        const place = videoPlace(store, profileId, { path, sourceKey: await sourceKeyOf(path) })
        const refusal = place.kind === 'otherDraft' ? 'taken' : refusalOf(place, profileId)
        notice.set(noticeOf(profileId, [refusal]))
        if (refusal) return
        await enqueue(store, [asNew(job, takenTimes(store, profileId))])
        drafts.set((all) => withVideos(all, (videos) => without(videos, path)))
      }),
  }
}

/** Whether a video is to be declared is known only then. */
async function lookAtNew(store: TikTokStore) {
  const videos = Object.values(store.drafts.get()).flatMap(({ videos }) => videos)
  const unseen = videos.filter(({ fault, hasAiSpeech }) => !fault && hasAiSpeech === undefined)
  await Promise.all(unseen.map(({ path }) => measure(store, path)))
}

/** What the accounts get today and later, out of their drafts. */
function dealOutDrafts(store: TikTokStore) {
  const { profiles, drafts, blocker, remainingByProfile } = stateOf(store)
  if (blocker) return { jobs: [], planned: [] }
  const context = planContext(store)
  const dealt = profiles.map((profile) => {
    const { id } = profile
    const draft = drafts[id] ?? emptyDraft(store.freshSettings.get())
    const remaining = remainingByProfile[id] ?? 0
    return splitTodayAndPlan({ profile, draft, remaining, taken: takenTimes(store, id) }, context)
  })
  return {
    jobs: interleaveByProfile(dealt.flatMap(({ jobs }) => jobs)),
    planned: dealt.flatMap(({ planned }) => planned),
  }
}

/** As it was to be posted, but behind what its account has scheduled since. */
const asNew = (job: UploadJob, taken: number[]): UploadJob => ({
  ...atFreeTime(job, taken),
  status: 'queued',
  errorCode: null,
  errorReason: null,
  retries: 0,
  isCancelled: undefined,
  backInDraft: undefined,
})

const without = (videos: DraftVideo[], path: string) =>
  videos.some((video) => video.path === path)
    ? videos.filter((video) => video.path !== path)
    : videos
