import { assertEvent, assign, fromPromise, raise, setup } from 'xstate'
import type { FileProblem } from '../../../../common/media'
import {
  type BatchRenderProgress,
  type BatchSettings,
  type ClipSet,
  DEFAULT_BATCH_SETTINGS,
  type StopReason,
  type WorkflowState,
} from '../../../../common/videos'
import {
  invokeCancelBatch,
  invokeClearWorkflowState,
  invokeEstimateMaxVideos,
  invokeSaveWorkflowState,
} from '../../../client/ipcClient'
import { listenIpc } from '../../../client/listenIpc'
import { inBackground, reportActorError } from '../../../client/logging'
import { trackFlowEnd, trackFlowStart } from '../../../online/trackFlow'
import { tellMade } from '../../../project/madeFiles'
import { saveProjectSettings } from '../../../project/projectDraft'
import { type BatchStart, saveBatches, withBatch } from './batchOutputs'
import {
  batchMessageOf,
  estimateArgs,
  type MessageDescriptor,
  planWithClips,
  type RenderedVideos,
  renderVideos,
  type VideoPlan,
} from './batchSteps'

const RETRY_ESTIMATE_AFTER_MS = 30_000

interface BatchInput {
  projectDir: string
  /** Tell which batch the videos in the project are from. */
  batches: BatchStart[]
  /** As the user chose them, for the next batch. */
  settings: BatchSettings
}

interface BatchContext extends BatchInput {
  /**
   * How many videos there are to be: what the user chose, lowered to what there can be and never raised.
   * Their choice itself is kept, since a drive that is unplugged today may be back tomorrow.
   */
  count: number

  /** How many different videos the clips allow; null until they were counted for the first time. */
  maxOutputCount: number | null
  /** How many of them the project has not made yet. */
  newOutputCount: number
  /** Why not more. */
  maxOutputReason: StopReason | null
  estimateFailed: boolean

  /** Of the current or last batch, as all that follows. */
  batchId: string
  /** The settings of the moment when it was asked for. */
  requested: BatchSettings
  /** It may have fewer videos than were asked for. */
  plan: VideoPlan | null
  /** How many videos are done. */
  completedCount: number
  cancelRequested: boolean
  batchError: MessageDescriptor | null
}

const INITIAL: Omit<BatchContext, keyof BatchInput | 'count'> = {
  maxOutputCount: null,
  newOutputCount: 0,
  maxOutputReason: null,
  estimateFailed: false,
  batchId: '',
  requested: DEFAULT_BATCH_SETTINGS,
  plan: null,
  completedCount: 0,
  cancelRequested: false,
  batchError: null,
}

type BatchEvent =
  | { type: 'SET'; change: Partial<BatchSettings> }
  | { type: 'ESTIMATE_MAX' }
  | { type: 'GENERATE'; count: number }
  | { type: 'PLAN'; clips: ClipSet }
  /** The clips of the plan are normalised. */
  | { type: 'START_BATCH'; plan: VideoPlan }
  | { type: 'PREPARATION_FAILED'; problem?: FileProblem }
  | { type: 'BATCH_PROGRESS'; payload: BatchRenderProgress }
  | { type: 'CANCEL_BATCH' }
  /** Makes room for the next batch. */
  | { type: 'RESET' }
  /** Also forgets the list of videos and the settings. */
  | { type: 'START_OVER' }

const batch = setup({
  types: {
    context: {} as BatchContext,
    input: {} as BatchInput,
    events: {} as BatchEvent,
    tags: {} as 'atRest',
  },
  actors: {
    estimateMax: fromPromise(({ input }: { input: BatchContext }) =>
      invokeEstimateMaxVideos(input.projectDir, ...estimateArgs(input.settings)),
    ),
    planWithClips: fromPromise(planWithClips),
    renderVideos: fromPromise(renderVideos),
    batchProgress: listenIpc('ffmpeg:batch-progress', (payload) => ({
      type: 'BATCH_PROGRESS',
      payload,
    })),
  },
  guards: {
    isCancelled: ({ context }) => context.cancelRequested,
  },
  actions: {
    /** Leaves a record of the batch in the project. */
    record: ({ context }, change: Pick<WorkflowState, 'stage'> & Partial<WorkflowState>) => {
      const state = {
        id: context.batchId,
        timestamp: Date.now(),
        tolerance: context.requested.tolerance,
        totalRequestedCount: context.requested.count,
        completedCount: 0,
        ...change,
      }
      inBackground(invokeSaveWorkflowState(context.projectDir, state))
    },
    /** Before there is a video, so that it has its place also when the batch is cut off. */
    addBatch: assign(({ context }, { firstNumber }: VideoPlan) => {
      const batches = withBatch(context.batches, firstNumber)
      saveBatches(context.projectDir, batches)
      return { batches }
    }),
    takeResult: assign((_, { paths }: RenderedVideos) => {
      if (paths.length > 0) tellMade(paths)
      return { completedCount: paths.length }
    }),
    /** Of videos that failed beside others. */
    tellFailed: assign((_, { paths, failedCount: failed, problem }: RenderedVideos) => {
      if (failed === 0) return {}
      const params = { failed, total: paths.length + failed }
      return { batchError: { key: 'batchError.partialFail' as const, params, problem } }
    }),
    fail: assign((_, batchError: MessageDescriptor) => ({ batchError })),
    trackCancelled: ({ context }) =>
      trackFlowEnd('video', 'abandoned', { via: 'cancel', count: context.completedCount }),
    clearRecord: ({ context }) => inBackground(invokeClearWorkflowState(context.projectDir)),
    forgetBatches: assign(({ context }) => {
      saveBatches(context.projectDir, [])
      return { batches: [] }
    }),
    set: assign(({ context }, change: Partial<BatchSettings>) => {
      const settings = { ...context.settings, ...change }
      saveProjectSettings(context.projectDir, 'batch-settings', settings)
      return { settings, count: change.count ?? context.count }
    }),
  },
})

const estimate = batch.createStateConfig({
  initial: 'idle',
  on: { ESTIMATE_MAX: '.estimating' },
  states: {
    idle: {},
    estimating: {
      invoke: {
        src: 'estimateMax',
        input: ({ context }) => context,
        onDone: {
          target: 'idle',
          actions: assign(({ context: { count }, event: { output } }) => ({
            maxOutputCount: output.max_video,
            newOutputCount: output.new_video,
            maxOutputReason: output.stop_reason,
            estimateFailed: false,
            count: Math.min(count, output.max_video || count),
          })),
        },
        onError: {
          target: 'failed',
          actions: [
            reportActorError('batch_estimate_failed'),
            assign({ maxOutputCount: 0, maxOutputReason: null, estimateFailed: true }),
          ],
        },
      },
    },
    failed: { after: { [RETRY_ESTIMATE_AFTER_MS]: 'estimating' } },
  },
})

/** While no batch runs. */
const atRest = batch.createStateConfig({
  tags: 'atRest',
  on: {
    GENERATE: 'preparing',
    RESET: { target: 'idle', actions: 'clearRecord' },
    START_OVER: {
      target: 'idle',
      actions: ['clearRecord', 'forgetBatches', { type: 'set', params: DEFAULT_BATCH_SETTINGS }],
    },
  },
})

const run = batch.createStateConfig({
  initial: 'idle',
  states: {
    idle: { ...atRest, entry: assign({ batchError: null }) },

    /** Only the clips that the videos need are normalised, so these are chosen first. */
    preparing: {
      entry: [
        assign(({ context, event }) => {
          assertEvent(event, 'GENERATE')
          return {
            batchId: crypto.randomUUID(),
            requested: { ...context.settings, count: event.count },
            plan: null,
            completedCount: 0,
            cancelRequested: false,
            batchError: null,
          }
        }),
        ({ context }) => trackFlowStart('video', { count: context.requested.count }),
      ],
      on: {
        PLAN: '.planning',
        CANCEL_BATCH: { target: 'idle', actions: 'trackCancelled' },
      },
      initial: 'waiting',
      states: {
        /** Until new clips are measured, and what was left of the last batch is cleared away. */
        waiting: {},
        planning: {
          invoke: {
            src: 'planWithClips',
            input: ({ context, event }) => {
              assertEvent(event, 'PLAN')
              return { ...context, settings: context.requested, clips: event.clips }
            },
            onDone: {
              target: 'normalizing',
              actions: assign({ plan: ({ event }) => event.output }),
            },
            onError: {
              target: '#batch.run.error',
              actions: { type: 'fail', params: ({ event }) => batchMessageOf(event.error) },
            },
          },
        },
        normalizing: {
          on: {
            START_BATCH: '#batch.run.rendering',
            PREPARATION_FAILED: {
              target: '#batch.run.error',
              actions: {
                type: 'fail',
                params: ({ event: { problem } }) => ({
                  key: 'batchError.normalizedItemsFailed',
                  problem,
                }),
              },
            },
          },
        },
      },
    },

    /** Also after a cancel, until the host has let go of the videos. */
    rendering: {
      entry: [
        { type: 'record', params: { stage: 'processing' } },
        {
          type: 'addBatch',
          params({ event }) {
            assertEvent(event, 'START_BATCH')
            return event.plan
          },
        },
      ],
      exit: raise({ type: 'ESTIMATE_MAX' }), // fewer of them are new now
      invoke: [
        {
          src: 'renderVideos',
          input: ({ context, event }) => {
            assertEvent(event, 'START_BATCH')
            return { ...context, settings: context.requested, plan: event.plan }
          },
          onDone: [
            {
              guard: 'isCancelled',
              target: 'cancelled',
              actions: { type: 'takeResult', params: ({ event }) => event.output },
            },
            {
              guard: ({ event }) => event.output.paths.length === 0,
              target: 'error',
              actions: {
                type: 'fail',
                params: ({ event }) => ({
                  key: 'batchError.allFailed',
                  params: { count: event.output.failedCount },
                  problem: event.output.problem,
                }),
              },
            },
            {
              target: 'complete',
              actions: [
                { type: 'takeResult', params: ({ event }) => event.output },
                { type: 'tellFailed', params: ({ event }) => event.output },
                ({ event: { output } }) => {
                  const { paths, failedCount } = output
                  trackFlowEnd('video', 'completed', { count: paths.length, failedCount })
                },
              ],
            },
          ],
          onError: [
            {
              guard: 'isCancelled',
              target: 'cancelled',
              actions: assign({ completedCount: 0 }), // nobody knows of any
            },
            {
              target: 'error',
              actions: { type: 'fail', params: ({ event }) => batchMessageOf(event.error) },
            },
          ],
        },
        { src: 'batchProgress' },
      ],
      on: {
        BATCH_PROGRESS: {
          guard: ({ context, event: { payload } }) =>
            payload.batch_id === context.batchId && !context.cancelRequested,
          actions: assign({ completedCount: ({ event }) => event.payload.completed }),
        },
        CANCEL_BATCH: {
          actions: [
            ({ context }) => inBackground(invokeCancelBatch(context.batchId)),
            assign({ cancelRequested: true }),
          ],
        },
      },
    },

    complete: {
      ...atRest,
      entry: {
        type: 'record',
        params: ({ context }) => ({ stage: 'complete', completedCount: context.completedCount }),
      },
    },
    cancelled: {
      ...atRest,
      entry: 'trackCancelled',
    },
    error: {
      ...atRest,
      entry: [
        ({ context }) => trackFlowEnd('video', 'failed', { reason: context.batchError?.key }),
        {
          type: 'record',
          params: ({ context }) => ({ stage: 'error', lastError: context.batchError?.key }),
        },
      ],
    },
  },
})

/** The making of videos from a project's clips: how many there can be, and the batch that runs. */
export const batchMachine = batch.createMachine({
  id: 'batch',
  type: 'parallel',
  context: ({ input }) => ({ ...INITIAL, ...input, count: input.settings.count }),
  on: {
    SET: { actions: { type: 'set', params: ({ event }) => event.change } },
  },
  states: { estimate, run },
})
