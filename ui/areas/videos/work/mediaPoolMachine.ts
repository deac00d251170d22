import { assertEvent, assign, emit, enqueueActions, fromPromise, setup } from 'xstate'
import type { FileProblem } from '../../../../common/media'
import { EDITED_VIDEOS_DIR, isWithin } from '../../../../common/projects'
import {
  isVideoPoolKey,
  type MediaPools,
  type NormalizeBatchProgress,
  type NormalizeItem,
  type NormalizeResult,
  type PoolItem,
  type PoolKey,
} from '../../../../common/videos'
import {
  invokeCancelTask,
  invokeCleanupNormalizedFiles,
  invokeFsExists,
  invokeNormalizeBatch,
  invokeProbeMedia,
  joinHostPath,
} from '../../../client/ipcClient'
import { listenIpc } from '../../../client/listenIpc'
import { inBackground, reportActorError, reportError } from '../../../client/logging'
import { folderOf } from '../../../kit/format'
import type { EarlierFiles } from '../../../project/tools'
import { fileStateOf, GONE } from './fileState'
import {
  applyNormalizeResults,
  applyProbeResults,
  copyPath,
  EMPTY_POOLS,
  fault,
  forgetProbes,
  hasNormalizedItems,
  isDiskProblem,
  itemsAtRest,
  judge,
  markCopying,
  markNormalizing,
  type NeededEntry,
  newPoolItems,
  type PoolQueueEntry,
  type ProbeResult,
  releaseItems,
  resetNormalizedItems,
  unprobedItems,
  withoutFailed,
  withoutItems,
  withVersions,
} from './pools'
import { savePools } from './storedPools'

interface MediaPoolInput {
  projectDir: string
  pools: MediaPools
}

interface MediaPoolContext extends MediaPoolInput {
  /** There may be normalised copies, also of clips that were removed meanwhile. */
  hasCopies: boolean
  /** What is being normalised, and the host's name for that run. */
  drainingItems: NeededEntry[]
  runId: string
}

export interface AddToPool {
  type: 'ADD_TO_POOL'
  key: PoolKey
  paths: string[]
  /** With it, only what isn't in the pool yet is added, and in the place of these. */
  earlierFiles?: EarlierFiles
}

type MediaPoolEvent =
  | AddToPool
  | { type: 'REMOVE_FROM_POOL'; key: PoolKey; ids: string[] }
  /** The user has deleted these files where they were made. */
  | { type: 'FILES_DELETED'; paths: string[] }
  /** The files of these items are still being written. */
  | { type: 'FILES_CHANGE'; ids: string[] }
  /** They have changed, and are at rest. */
  | { type: 'LOOK_AGAIN'; ids: string[] }
  /** Files may have changed or be gone: whatever other tools and programs did meanwhile. */
  | { type: 'CHECK_FILES'; made?: string[] }
  /** Takes everything out, and has all copies cleared away. */
  | { type: 'RESET_POOLS' }
  | { type: 'NORMALIZE'; items: NeededEntry[] }
  | { type: 'STOP_NORMALIZING' }
  | { type: 'CLEAR_NORMALIZED' }
  | { type: 'NORMALIZE_ITEM_DONE'; payload: NormalizeBatchProgress }

const probeDurations = ({ input }: { input: PoolQueueEntry[] }): Promise<ProbeResult[]> =>
  Promise.all(
    input.map(async ({ key, item: { id, originalPath } }) => {
      const fileState = await fileStateOf(originalPath) // before, or a change meanwhile is missed
      const info = await invokeProbeMedia(originalPath).catch(() => null)
      const isThere =
        (info && info.duration_secs > 0) || (await invokeFsExists(originalPath).catch(() => true))
      return { id, fileState, found: isThere ? judge(key, info) : fault('FILE_GONE') }
    }),
  )

interface Check extends MediaPoolInput {
  /** Files that another tool has just made. */
  made: string[]
}

/**
 * The items whose files are no longer those that were measured, and those whose clips there are no longer,
 * since their video was cut anew.
 */
async function compareFiles({ input: { projectDir, pools, made } }: { input: Check }) {
  const items = itemsAtRest(pools).filter(({ normalizeError }) => normalizeError !== 'COPYING')
  const states = await Promise.all(items.map(({ originalPath }) => fileStateOf(originalPath)))
  const cutsDir = joinHostPath(projectDir, EDITED_VIDEOS_DIR)
  const cutAnew = made.filter((path) => isWithin(cutsDir, path)).map(folderOf)
  const isDropped = ({ originalPath }: PoolItem, index: number) =>
    states[index] === GONE && cutAnew.includes(folderOf(originalPath))
  return {
    changed: items
      .filter(({ fileState }, index) => fileState !== states[index])
      .map(({ id }) => id),
    dropped: items.filter(isDropped).map(({ id }) => id),
  }
}

async function drainQueue({ input, signal }: { input: MediaPoolContext; signal: AbortSignal }) {
  const { drainingItems, projectDir, runId } = input
  signal.addEventListener('abort', () => cancelRun(runId))
  const items = drainingItems.map(
    ({ key, item, neededSecs }): NormalizeItem => ({
      id: item.id,
      input_path: item.originalPath,
      output_path: copyPath(projectDir, { key, item }),
      media_type: isVideoPoolKey(key) ? 'video' : 'audio',
      ...(neededSecs < Infinity && { needed_secs: neededSecs }),
    }),
  )
  const results = await invokeNormalizeBatch(runId, { items })
  if (results.length === 0) throw new Error('Nothing was normalised.')
  return results
}

const cancelRun = (runId: string) => inBackground(invokeCancelTask(`normalize-batch-${runId}`))

/**
 * The clips of one project: it learns how long they are, keeps them on the disk and, when videos are
 * to be made, has them normalised.
 */
export const mediaPoolMachine = setup({
  types: {
    context: {} as MediaPoolContext,
    input: {} as MediaPoolInput,
    events: {} as MediaPoolEvent,
    emitted: {} as { type: 'normalizeFailed'; problem?: FileProblem },
  },
  actors: {
    probeDurations: fromPromise(probeDurations),
    compareFiles: fromPromise(compareFiles),
    drainQueue: fromPromise(drainQueue),
    normalizeBatchProgress: listenIpc('ffmpeg:normalize-batch-progress', (payload) => ({
      type: 'NORMALIZE_ITEM_DONE',
      payload,
    })),
    cleanUp: fromPromise(({ input }: { input: string }) => invokeCleanupNormalizedFiles(input)),
  },
  guards: {
    hasUnprobedItems: ({ context }) => unprobedItems(context.pools).length > 0,
  },
  actions: {
    /** The host writes them in the order of the calls, so the estimate that follows sees them. */
    savePools: ({ context: { projectDir, pools } }) => savePools(projectDir, pools),
    addItems: assign(({ context: { pools } }, { key, paths, earlierFiles }: AddToPool) => ({
      pools: {
        ...pools,
        [key]: earlierFiles
          ? withVersions(pools[key], paths, earlierFiles)
          : [...withoutFailed(pools[key], paths), ...newPoolItems(paths)],
      },
    })),
    removeItems: assign(
      ({ context: { pools } }, { key, ids }: { key: PoolKey; ids: string[] }) => ({
        pools: { ...pools, [key]: pools[key].filter(({ id }) => !ids.includes(id)) },
      }),
    ),
    applyResults: assign(({ context: { pools, drainingItems } }, results: NormalizeResult[]) => ({
      pools: applyNormalizeResults(pools, drainingItems, results),
    })),
    reportDiskProblem: enqueueActions(({ enqueue }, results: NormalizeResult[]) => {
      const problem = results.find(isDiskProblem)?.problem
      if (problem) enqueue.emit({ type: 'normalizeFailed', problem })
    }),
    releaseItems: assign(({ context }) => ({
      pools: releaseItems(context.pools),
      drainingItems: [],
    })),
  },
}).createMachine({
  id: 'mediaPool',
  context: ({ input }) => ({
    ...input,
    hasCopies: hasNormalizedItems(input.pools),
    drainingItems: [],
    runId: '',
  }),
  initial: 'idle',
  on: {
    ADD_TO_POOL: {
      actions: [{ type: 'addItems', params: ({ event }) => event }, 'savePools'],
    },
    REMOVE_FROM_POOL: {
      actions: [{ type: 'removeItems', params: ({ event }) => event }, 'savePools'],
    },
    FILES_DELETED: {
      actions: [
        assign(({ context: { pools }, event: { paths } }) => ({
          pools: withoutItems(pools, ({ originalPath }) => paths.includes(originalPath)),
        })),
        'savePools',
      ],
    },
    FILES_CHANGE: {
      actions: [
        assign(({ context, event }) => ({ pools: markCopying(context.pools, event.ids) })),
        'savePools',
      ],
    },
    LOOK_AGAIN: {
      actions: assign(({ context, event }) => ({ pools: forgetProbes(context.pools, event.ids) })),
    },
    RESET_POOLS: {
      actions: [assign({ pools: EMPTY_POOLS, hasCopies: true }), 'savePools'],
    },
  },
  states: {
    idle: {
      always: { guard: 'hasUnprobedItems', target: 'probing' },
      on: {
        NORMALIZE: 'draining',
        CLEAR_NORMALIZED: 'cleaningUp',
        CHECK_FILES: 'checking',
      },
    },

    checking: {
      on: { CHECK_FILES: { target: 'checking', reenter: true } },
      invoke: {
        src: 'compareFiles',
        input: ({ context, event }) => ({
          ...context,
          made: (event.type === 'CHECK_FILES' && event.made) || [],
        }),
        onDone: [
          {
            guard: ({ event }) => event.output.changed.length + event.output.dropped.length > 0,
            target: 'idle',
            actions: [
              assign(({ context: { pools }, event: { output } }) => ({
                pools: forgetProbes(
                  withoutItems(pools, ({ id }) => output.dropped.includes(id)),
                  output.changed,
                ),
              })),
              'savePools',
            ],
          },
          { target: 'idle' }, // nothing to save
        ],
      },
    },

    probing: {
      on: { CHECK_FILES: 'checking' },
      invoke: {
        src: 'probeDurations',
        input: ({ context }) => unprobedItems(context.pools),
        onDone: {
          target: 'idle',
          actions: [
            assign(({ context, event }) => ({
              pools: applyProbeResults(context.pools, event.output),
            })),
            'savePools',
          ],
        },
      },
    },

    draining: {
      entry: assign(({ context: { pools }, event }) => {
        assertEvent(event, 'NORMALIZE')
        return {
          hasCopies: true,
          drainingItems: event.items,
          pools: markNormalizing(pools, event.items),
          runId: crypto.randomUUID(),
        }
      }),
      invoke: [
        {
          src: 'drainQueue',
          input: ({ context }) => context,
          onDone: {
            target: 'idle',
            actions: [
              { type: 'applyResults', params: ({ event }) => event.output },
              'releaseItems',
              'savePools',
              { type: 'reportDiskProblem', params: ({ event }) => event.output },
            ],
          },
          onError: {
            target: 'idle',
            actions: [
              ({ context, event }) =>
                reportError('media_pool_normalize_failed', event.error, {
                  draining_items: context.drainingItems.length,
                }),
              'releaseItems',
              emit({ type: 'normalizeFailed' }),
            ],
          },
        },
        { src: 'normalizeBatchProgress' },
      ],
      on: {
        NORMALIZE_ITEM_DONE: {
          actions: [
            { type: 'applyResults', params: ({ event }) => [event.payload.result] },
            'savePools',
          ],
        },
        // The host answers when it has cleared up; what it then says of these items is no news.
        STOP_NORMALIZING: {
          actions: [({ context }) => cancelRun(context.runId), 'releaseItems', 'savePools'],
        },
      },
    },

    /** Nothing is normalised meanwhile, and no video is made. */
    cleaningUp: {
      entry: assign(({ context }) => ({
        hasCopies: false,
        pools: resetNormalizedItems(context.pools),
      })),
      // Not before, or nobody would know of the copies that are left when the application ends now.
      exit: 'savePools',
      invoke: {
        src: 'cleanUp',
        input: ({ context }) => context.projectDir,
        onDone: 'checking', // nobody looked while videos were made of them
        onError: {
          target: 'checking',
          actions: reportActorError('media_pool_cleanup_failed'),
        },
      },
    },
  },
})
