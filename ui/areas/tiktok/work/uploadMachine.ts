import { format } from 'date-fns'
import { assign, fromPromise, not, type SnapshotFrom, setup } from 'xstate'
import { MAX_POSTS_PER_PROFILE_PER_DAY, type UploadJob } from '../../../../common/tiktok'
import { invokeNotifyShow } from '../../../client/ipcClient'
import { inBackground, reportActorError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { discardFlow, ensureFlowStarted, trackFlowStart } from '../../../online/trackFlow'
import { endJob } from './endJob'
import { isFinished, nextOf } from './jobList'
import { postJob } from './postJob'
import { scheduledAt } from './schedule'
import type { RunState } from './tiktokState'
import type { TikTokStore } from './tiktokStore'

const MINUTE_MS = 60_000
/** An account's next twenty videos are handed over this long before the first of them appears. */
const BATCH_LEAD_MS = 20 * MINUTE_MS
/** The computer may sleep through a pause. */
const LONGEST_PAUSE_MS = MINUTE_MS
const PAUSE_AFTER_BUG_MS = MINUTE_MS

interface UploadContext {
  store: TikTokStore
  /** The last batch that this run has begun. */
  batch: number
  /** When TikTok may take more again; null for now. */
  until: number | null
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

const next = ({ store }: UploadContext) => nextOf(store.jobs.get())

function batchWaitOf(context: UploadContext) {
  const job = next(context)
  const waiting = context.store.jobs.get().filter((other) => !isFinished(other))
  return {
    until: new Date((job && scheduledAt(job.settings)) ?? 0).toISOString(),
    completedBatches: batchOf(job),
    totalBatches: Math.max(...waiting.map(batchOf)) + 1,
  }
}

export const formatBatchTime = (time: string): string => format(time, 'HH:mm, dd/MM')

/** Posts the next job, and answers until when the one after it has to wait; null for not at all. */
async function postNext({ input, signal }: { input: UploadContext; signal: AbortSignal }) {
  const id = next(input)?.id
  if (!id) return null
  const end = await postJob(input.store, id, signal)
  signal.throwIfAborted()
  const pause = await endJob(input.store, id, end)
  return pause > 0 ? Date.now() + pause : null
}

/** Posts one video after the other. What there is to post, and what became of it, is in the list of jobs. */
export const uploadMachine = setup({
  types: {
    context: {} as UploadContext,
    input: {} as TikTokStore,
    events: {} as UploadEvent,
  },
  actors: { postNext: fromPromise(postNext) },
  guards: {
    isQueueEmpty: ({ context }) => next(context) === undefined,
    isCooling: ({ context: { until } }) => until !== null && until > Date.now(),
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
      const time = formatBatchTime(until)
      const body = i18n.t('tiktok.uploader.batchWait.notifyBody', { time })
      inBackground(invokeNotifyShow(title, body))
    },
  },
  delays: {
    cooldown: ({ context: { until } }) => waitingTime(until ?? 0),
    batchGate: ({ context }) => waitingTime(gateOf(next(context))),
  },
}).createMachine({
  id: 'tiktokUpload',
  context: ({ input }) => ({ store: input, batch: 0, until: null, toldGate: null }),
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
        { guard: 'isCooling', target: 'cooling' },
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
    cooling: {
      entry: 'trackPause',
      after: { cooldown: 'picking' },
      on: { CANCEL_ALL: { target: 'picking', actions: assign({ until: null }) } },
    },
    running: {
      entry: [
        'trackPost',
        assign({ batch: ({ context }) => Math.max(context.batch, batchOf(next(context))) }),
      ],
      invoke: {
        src: 'postNext',
        input: ({ context }) => context,
        onDone: { target: 'picking', actions: assign({ until: ({ event }) => event.output }) },
        onError: {
          target: 'picking',
          actions: [
            reportActorError('tiktok_upload_failed'),
            assign({ until: () => Date.now() + PAUSE_AFTER_BUG_MS }),
          ],
        },
      },
    },
  },
})

const waitingTime = (until: number) => Math.min(LONGEST_PAUSE_MS, Math.max(0, until - Date.now()))

export function runOf({ value, context }: SnapshotFrom<typeof uploadMachine>): RunState {
  if (value === 'cooling' && context.until !== null) {
    return { kind: 'cooling', until: new Date(context.until).toISOString() }
  }
  if (value === 'waiting') return { kind: 'waiting', ...batchWaitOf(context) }
  return { kind: value === 'idle' ? 'idle' : 'posting' }
}
