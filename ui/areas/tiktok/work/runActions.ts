/*
 * Moves videos between the drafts, the queue and the plan when the user starts, cancels or repeats
 * posting, and tells the queue through `send`. A start first learns what went out from elsewhere,
 * queues those videos as failed, then deals the rest out into jobs for today and a plan for later.
 * Starting and requeueing share one guard, so they never overlap, while the cancelling actions run
 * in the background past it. The helpers at the end read the store afresh on each call, so their
 * order among the awaits matters.
 */
import { fileProblemIn } from '../../../../common/errors'
import type { Post, UploadJob } from '../../../../common/tiktok'
import { outcomeOf } from '../../../../common/tiktok/outcome'
import { describeError, inBackground, logError } from '../../../client/logging'
import { isReplacedBy } from '../../../project/outputNames'
import { atFreeTime, interleaveByProfile, jobOf, postsOf, splitTodayAndPlan } from './dealOut'
import { measure } from './draftActions'
import { takeBackOld } from './heldVideos'
import { idsOf, withoutJobs } from './jobList'
import { readTaken } from './keptDrafts'
import { readElsewhere } from './loadJobs'
import { cancelWaiting, enqueue, planVideos, removeVideos, withoutCopies } from './moveVideos'
import { sourceKeyOf } from './postedVideos'
import { setPutOff } from './putOff'
import { takeAllBack, takeBack } from './returnVideos'
import type { TakenTimes } from './schedule'
import { readStarted, startOfNow } from './startedVideos'
import { stateOf } from './stateOf'
import { findProfile } from './tiktokProfiles'
import type { TikTokActions } from './tiktokState'
import { planContext, remainingOf, type TikTokStore, takenTimes } from './tiktokStore'
import { endElsewhere, noticeOf, refusalOf, videoPlace } from './videoPlace'
import { EVERYBODY, withNextTry } from './waits'

type RunActions = Pick<
  TikTokActions,
  'start' | 'tryAgain' | 'cancelAll' | 'cancelVideo' | 'cancelVideos' | 'takeBackOld' | 'requeue'
>

/** `send` tells the queue what has changed. */
export function runActionsOn(
  store: TikTokStore,
  send: (event: { type: 'START' } | { type: 'CANCEL_ALL' }) => void,
): RunActions {
  const { jobs, drafts, notice, startProblem } = store

  /** One at a time, for the videos are in their drafts until the disk has them in the queue. */
  let isStarting = false
  // A call made while another runs, or before the store is ready, is dropped and not kept for
  // later. The flag is set before the first await, so two quick presses can't both get through,
  // and `finally` frees it after a failure too.
  async function begin(work: () => Promise<void>) {
    if (isStarting || !store.isReady.get()) return
    isStarting = true
    startProblem.set(null)
    try {
      await work()
      // Reached only if `work` didn't throw, so a failed start leaves the project put off. A
      // requeue that returns early also gets here.
      setPutOff(store.project.id, false)
      send({ type: 'START' })
    } catch (error) {
      logError(`[tiktok:start] ${describeError(error)}`)
      startProblem.set(fileProblemIn(error) ?? 'unknown')
    } finally {
      isStarting = false
    }
  }

  return {
    start: ({ asInForm = false } = {}) =>
      begin(async () => {
        withoutCopies(store) // another computer may still have had them in its drafts
        // Only the first result is used directly; `readStarted`, for one, leaves what it learns in
        // the store. All must be done before the videos are dealt out below.
        const [taken] = await Promise.all([
          readTaken(store),
          lookAtNew(store),
          readElsewhere(store),
          readStarted(store),
        ])
        // Worked out once, so that the check for videos that ended elsewhere and the `startedKey`
        // of the new posts use the same keys.
        const keys = await keysOf(store)
        await enqueue(store, endedElsewhere(store, keys, taken))
        // `jobs` is here the list for today, not the atom of the store.
        const { planned, jobs } = dealOutDrafts(store, keys, asInForm)
        // If this fails, the jobs for today aren't queued either.
        await planVideos(store, planned)
        await enqueue(store, jobs)
        notice.set(null) // it spoke of what was in the drafts
      }),

    tryAgain(profileId) {
      // Without an account, the next try is for everybody. This doesn't pass through `begin`, so a
      // project that was put off stays so.
      store.holds.set((all) => withNextTry(all, profileId ?? EVERYBODY, true))
      send({ type: 'START' })
    },

    cancelAll() {
      // This runs as far as its first await before the event below is sent, so the current job is
      // already marked as cancelled by then.
      inBackground(takeAllBack(store))
      send({ type: 'CANCEL_ALL' })
    },
    cancelVideo: (id) => inBackground(cancelWaiting(store, [id])),
    // Unlike `cancelVideo`, this also puts the cancelled videos back into their drafts.
    cancelVideos: (ids) => inBackground(takeBack(store, ids)),
    takeBackOld(missing, made) {
      const isMissing = (file: string) => missing.some((path) => isReplacedBy(path, file))
      // A file that was just made is never old, even where its name matches a missing one.
      const isOld = ({ videoPath }: Post) => !made.includes(videoPath) && isMissing(videoPath)
      inBackground(takeBackOld(store, isOld))
    },

    requeue: (id) =>
      begin(async () => {
        const job = jobs.get().find((job) => job.id === id)
        if (!job || !findProfile(job.profileId) || remainingOf(store, job.profileId) === 0) return
        const isUnsure = outcomeOf(job) === 'unsure'
        // Only an unsure or a cancelled job can be queued again; any other is left as it is.
        if (!isUnsure && outcomeOf(job) !== 'cancelled') return
        await Promise.all([readElsewhere(store), readStarted(store)])
        const { profileId, videoPath: path } = job
        // Once set, this stays with the job through later requeues.
        const evenPosted = isUnsure || job.evenPosted
        const place = videoPlace(store, profileId, { path, sourceKey: await sourceKeyOf(path) })
        const refusal =
          place.kind === 'otherDraft'
            ? { ...place, kind: 'taken' as const }
            : refusalOf(place, profileId, { evenPosted })
        notice.set(noticeOf(profileId, [refusal]))
        if (refusal) return
        const again = { ...asNew(job, takenTimes(store, profileId)), evenPosted }
        // The ledger lets nobody post the one that may be on TikTok, so this is another post.
        await enqueue(store, [isUnsure ? { ...again, id: crypto.randomUUID() } : again])
        // Removed only once the new post is queued, so that a failure above leaves the unsure job
        // in the list.
        if (isUnsure) jobs.set((all) => withoutJobs(all, new Set([id])))
        // Looks through the drafts of all accounts and goes by path, since a draft may hold the
        // same file under another id. What stayed there could be posted a second time by the next
        // start.
        const drafted = Object.values(drafts.get()).flatMap(({ videos }) => videos)
        removeVideos(store, idsOf(drafted.filter((video) => video.path === path)))
      }),
  }
}

/** Whether a video is to be declared is known only then. */
async function lookAtNew(store: TikTokStore) {
  const videos = Object.values(store.drafts.get()).flatMap(({ videos }) => videos)
  // `undefined` means not looked at yet; `false` is an answer, so such a video isn't measured
  // again.
  const unseen = videos.filter(({ fault, hasAiSpeech }) => !fault && hasAiSpeech === undefined)
  await Promise.all(unseen.map(({ path }) => measure(store, path)))
}

/** The drafts that the next start empties, with their accounts. */
function startedDrafts(store: TikTokStore) {
  const { profiles, drafts, blocker } = stateOf(store)
  const all = profiles.flatMap((profile) => {
    const draft = drafts[profile.id]
    return draft && !draft.isLeftOut ? [{ profile, draft }] : []
  })
  // One blocker holds back the drafts of every account, not just one.
  return blocker ? [] : all
}

type Keys = ReadonlyMap<string, string | null>

/** Tells the files of these drafts apart, by their paths. */
async function keysOf(store: TikTokStore): Promise<Keys> {
  const paths = startedDrafts(store).flatMap(({ draft }) => draft.videos.map(({ path }) => path))
  return new Map(
    await Promise.all(paths.map(async (path) => [path, await sourceKeyOf(path)] as const)),
  )
}

/** What went another way since it was added: from another project, or another computer. It says where. */
const endedElsewhere = (store: TikTokStore, keys: Keys, taken: ReadonlySet<string>): UploadJob[] =>
  startedDrafts(store).flatMap(({ profile, draft }) =>
    postsOf(profile.id, draft).flatMap((post, index) => {
      // Relies on `postsOf` keeping the order of `draft.videos`, as post and video are matched by
      // index.
      const video = draft.videos[index]
      if (!video || video.fault) return []
      const sourceKey = keys.get(video.path) ?? null
      // An end found by `endElsewhere` comes first, for it can say where; `taken` knows just the
      // id.
      const end =
        endElsewhere(store, profile.id, { ...video, sourceKey }) ??
        (taken.has(video.id) ? { errorCode: 'TakenElsewhere', errorReason: null } : null)
      return end ? { ...jobOf(post, profile, index), ...end, status: 'failed' as const } : []
    }),
  )

/** What the accounts get today and later, out of their drafts. */
function dealOutDrafts(store: TikTokStore, keys: Keys, asInForm: boolean) {
  const context = planContext(store)
  const dealt = startedDrafts(store).map(({ profile, draft }) => {
    const remaining = remainingOf(store, profile.id)
    const taken = takenTimes(store, profile.id)
    return splitTodayAndPlan({ profile, draft, remaining, taken, asInForm }, context)
  })
  // Taken once, so all posts of one start share the same moment.
  const startedAt = startOfNow()
  const withKey = <Item extends Post>(post: Item): Item => ({
    ...post,
    startedKey: keys.get(post.videoPath) ?? undefined,
    startedAt,
  })
  // Only the jobs for today alternate between accounts; planned posts stay grouped by account.
  return {
    jobs: interleaveByProfile(dealt.flatMap(({ jobs }) => jobs)).map(withKey),
    planned: dealt.flatMap(({ planned }) => planned).map(withKey),
  }
}

/** As it was to be posted, but behind what its account has scheduled since. */
const asNew = (job: UploadJob, taken: TakenTimes): UploadJob => ({
  ...atFreeTime(job, taken),
  startedAt: startOfNow(),
  status: 'queued',
  errorCode: null,
  errorReason: null,
  retries: 0,
  isLastTry: undefined,
  isCancelled: undefined,
  backInDraft: undefined,
})
