import { assign, fromPromise, not, type SnapshotFrom, setup } from 'xstate'
import { MAX_POSTS_PER_PROFILE_PER_DAY, type UploadJob } from '../../../../common/tiktok'
import { invokeNotifyShow, invokeTiktokSiteAnswers } from '../../../client/ipcClient'
import { inBackground, reportActorError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { discardFlow, ensureFlowStarted, trackFlowStart } from '../../../online/trackFlow'
import { momentText } from './clockText'
import { endJob } from './endJob'
import { isHeldFile } from './heldFiles'
import { isFinished, isQueued } from './jobList'
import { postJob } from './postJob'
import { SCHEDULE_LEAD_MS, scheduledAt } from './schedule'
import { knownAt } from './startedVideos'
import { findProfile } from './tiktokProfiles'
import type { RunState } from './tiktokState'
import type { TikTokStore } from './tiktokStore'
import { EVERYBODY, hasPassed, nextOf, waitOf, waitOfAll, withNextTry } from './waits'

const MINUTE_MS = 60_000
/** An account's next twenty videos are handed over this long before the first of them appears. */
const BATCH_LEAD_MS = SCHEDULE_LEAD_MS + 5 * MINUTE_MS
/** The computer may sleep through a pause. */
const LONGEST_PAUSE_MS = MINUTE_MS
const ASK_AGAIN_AFTER_MS = 5000

interface UploadContext {
  store: TikTokStore
  /** The last batch that this run has begun. */
  batch: number
  /** The wait of which the user was told. */
  toldGate: number | null
}

type UploadEvent =
  /** There is more to post. It goes unheard where posting goes on anyway. */
  | { type: 'START' }
  /** There is something left from before the page was loaded. */
  | { type: 'REHYDRATE' }
  /** Nothing that was waited for is there any more. */
  | { type: 'CANCEL_ALL' }

const batchOf = (job?: UploadJob) =>
  Math.floor((job?.videoIndex ?? 0) / MAX_POSTS_PER_PROFILE_PER_DAY)

/** When a job's batch is due. */
const gateOf = (job?: UploadJob) => ((job && scheduledAt(job.settings)) ?? 0) - BATCH_LEAD_MS

const next = ({ store }: UploadContext) =>
  nextOf(store.jobs.get(), store.holds.get(), (job) => knownAt(store, job) <= Date.now())

function batchWaitOf(context: UploadContext) {
  const job = next(context)
  const waiting = context.store.jobs.get().filter((other) => !isFinished(other))
  return {
    until: new Date((job && scheduledAt(job.settings)) ?? 0).toISOString(),
    completedBatches: batchOf(job),
    totalBatches: Math.max(...waiting.map(batchOf)) + 1,
  }
}

async function postNext({ input, signal }: { input: UploadContext; signal: AbortSignal }) {
  const id = next(input)?.id
  if (!id) return
  const end = await postJob(input.store, id, signal)
  signal.throwIfAborted()
  if (end) await endJob(input.store, id, end)
}

/** Whether the queue only waits for other computers to learn of it. */
const isTelling = ({ jobs, holds }: TikTokStore) =>
  nextOf(jobs.get(), holds.get(), () => true) !== undefined

/** Nothing is known of accounts behind a proxy, for which TikTok may answer all the same. */
async function isOffline({ jobs }: TikTokStore) {
  const waiting = jobs.get().filter(isQueued)
  const isKnown = waiting.every(({ profileId }) => !findProfile(profileId)?.proxy)
  return isKnown && !(await invokeTiktokSiteAnswers().catch(() => false))
}

/** Ends when what keeps everybody has passed, such as a lost connection. */
async function waitUntilPassed({ input, signal }: { input: TikTokStore; signal: AbortSignal }) {
  const { holds, project, hearsSince } = input
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, ASK_AGAIN_AFTER_MS))
    signal.throwIfAborted()
    const hold = waitOfAll(holds.get())
    const isOver = hold !== null && (await hasPassed(hold, project.dir))
    const isDeaf = hold
      ? hold.code === 'TikTokOffline'
      : isTelling(input) && (await isOffline(input))
    signal.throwIfAborted()
    if (isDeaf) hearsSince.set(Date.now())
    if (!isOver) continue
    return holds.set((all) => withNextTry(all, EVERYBODY, false))
  }
}

/** Posts one video after the other. What there is to post, and what became of it, is in the list of jobs. */
export const uploadMachine = setup({
  types: {
    context: {} as UploadContext,
    input: {} as TikTokStore,
    events: {} as UploadEvent,
  },
  actors: { postNext: fromPromise(postNext), waitUntilPassed: fromPromise(waitUntilPassed) },
  guards: {
    isQueueEmpty: ({ context: { store } }) => store.jobs.get().every(isFinished),
    isHeld: ({ context }) => next(context) === undefined,
    needsBatchWait({ context }) {
      const job = next(context)
      return batchOf(job) > context.batch && gateOf(job) > Date.now()
    },
  },
  actions: {
    trackStart: ({ context }) =>
      trackFlowStart('tiktok_upload', {
        videos: context.store.jobs.get().filter((job) => !isFinished(job)).length,
      }),
    trackPost: () => ensureFlowStarted('tiktok_upload'),
    trackPause: () => discardFlow('tiktok_upload'),
    tellBatchWait({ context }) {
      const gate = gateOf(next(context))
      if (gate === context.toldGate) return
      const { until, completedBatches: done, totalBatches: total } = batchWaitOf(context)
      const title = i18n.t('tiktok.uploader.batchWait.notifyTitle', { done, total })
      const time = momentText(until)
      const body = i18n.t('tiktok.uploader.batchWait.notifyBody', { time })
      inBackground(invokeNotifyShow(title, body))
    },
  },
  delays: {
    nextTry: ({ context: { store } }) => waitingTime(nextTryOf(store) ?? Infinity),
    pauseAfterBug: MINUTE_MS,
    batchGate: ({ context }) => waitingTime(gateOf(next(context))),
  },
}).createMachine({
  id: 'tiktokUpload',
  context: ({ input }) => ({ store: input, batch: 0, toldGate: null }),
  initial: 'idle',
  states: {
    idle: {
      entry: 'trackPause',
      on: {
        START: {
          guard: not('isQueueEmpty'),
          target: 'picking',
          actions: ['trackStart', assign({ batch: 0 })],
        },
        REHYDRATE: 'picking',
      },
    },
    picking: {
      always: [
        { guard: 'isQueueEmpty', target: 'idle' },
        { guard: 'isHeld', target: 'held' },
        { guard: 'needsBatchWait', target: 'waiting' },
        { target: 'running' },
      ],
    },
    waiting: {
      entry: [
        'trackPause',
        'tellBatchWait',
        assign({ toldGate: ({ context }) => gateOf(next(context)) }),
      ],
      after: { batchGate: 'picking' },
      on: { CANCEL_ALL: 'picking' },
    },
    held: {
      entry: 'trackPause',
      invoke: {
        src: 'waitUntilPassed',
        input: ({ context }) => context.store,
        onDone: 'picking',
        onError: { actions: reportActorError('tiktok_wait_failed') },
      },
      after: { nextTry: 'picking' },
      on: { START: { guard: not('isHeld'), target: 'picking' }, CANCEL_ALL: 'picking' },
    },
    resting: { after: { pauseAfterBug: 'picking' } },
    running: {
      entry: [
        'trackPost',
        assign({ batch: ({ context }) => Math.max(context.batch, batchOf(next(context))) }),
      ],
      invoke: {
        src: 'postNext',
        input: ({ context }) => context,
        onDone: 'picking',
        onError: { target: 'resting', actions: reportActorError('tiktok_upload_failed') },
      },
    },
  },
})

const waitingTime = (until: number) => Math.min(LONGEST_PAUSE_MS, Math.max(0, until - Date.now()))

/** When a video that waits is tried again, in milliseconds since the epoch; null where that is up to the user. */
function nextTryOf(store: TikTokStore): number | null {
  const { jobs, holds } = store
  const all = holds.get()
  const ofAccounts = jobs
    .get()
    .filter((job) => isQueued(job) && !isHeldFile(job.videoPath))
    .map((job) => Math.max(waitOf(all, job.profileId)?.until ?? 0, knownAt(store, job)))
  const next = Math.max(waitOfAll(all)?.until ?? 0, Math.min(...ofAccounts))
  return Number.isFinite(next) ? next : null
}

export function runOf({ value, context }: SnapshotFrom<typeof uploadMachine>): RunState {
  if (value === 'held') {
    const next = nextTryOf(context.store)
    const until = next === null ? undefined : new Date(next).toISOString()
    return isTelling(context.store) && until ? { kind: 'telling', until } : { kind: 'held', until }
  }
  if (value === 'waiting') return { kind: 'waiting', ...batchWaitOf(context) }
  return { kind: value === 'idle' ? 'idle' : 'posting' }
}
