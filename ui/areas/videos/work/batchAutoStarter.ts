import { type ActorRefFrom, type ContextFrom, fromCallback, type SnapshotFrom } from 'xstate'
import type { BatchSettings, MediaPools } from '../../../../common/videos'
import type { batchMachine } from './batchMachine'
import { estimateArgs } from './batchSteps'
import type { mediaPoolMachine } from './mediaPoolMachine'
import {
  hasEnoughFiles,
  isNormalized,
  plannedItems,
  selectEstimatable,
  selectPlannable,
  withNeededSecs,
} from './pools'

interface Actors {
  mediaPoolRef: ActorRefFrom<typeof mediaPoolMachine>
  batchRef: ActorRefFrom<typeof batchMachine>
}

/**
 * Keeps a project's clips and its batch in step, whatever screen the user is on: a batch that was
 * asked for starts as soon as its clips are normalised, and the estimate follows the clips.
 */
export const batchAutoStarter = fromCallback(({ input }: { input: Actors }) => {
  const { mediaPoolRef, batchRef } = input
  /** What the last estimate was made of. */
  let estimated = ''
  /** The batch whose files were compared with what was measured. */
  let checked = ''

  function keepInStep() {
    const mediaPool = mediaPoolRef.getSnapshot()
    const batch = batchRef.getSnapshot()
    const { pools, drainingItems, hasCopies } = mediaPool.context
    const isPoolIdle = mediaPool.matches('idle')
    if (mediaPool.matches('checking')) checked = batch.context.batchId

    // Even an event that changes nothing leads here again, so none may be sent in vain.
    if (batch.matches({ run: 'preparing' })) {
      if (isPoolIdle) prepare(mediaPool.context, batch)
    } else if (drainingItems.length > 0) {
      mediaPoolRef.send({ type: 'STOP_NORMALIZING' })
    } else if (isPoolIdle && hasCopies && batch.hasTag('atRest')) {
      // Not kept for the next batch: until then the user may replace a file, or delete the copies.
      mediaPoolRef.send({ type: 'CLEAR_NORMALIZED' })
    }

    const signature = estimateSignature(pools, batch.context.settings)
    if (signature !== null && signature !== estimated) {
      estimated = signature
      batchRef.send({ type: 'ESTIMATE_MAX' })
    }
  }

  /** Has clips chosen and normalised; when one is lost meanwhile, others are chosen. */
  function prepare(
    { pools, projectDir }: ContextFrom<typeof mediaPoolMachine>,
    batch: SnapshotFrom<typeof batchMachine>,
  ) {
    if (batch.matches({ run: { preparing: 'planning' } })) return
    const { plan, batchId } = batch.context
    if (checked !== batchId) {
      mediaPoolRef.send({ type: 'CHECK_FILES' })
      return
    }
    const planned = plan && plannedItems(pools, plan.clips)
    if (!planned) {
      batchRef.send({ type: 'PLAN', clips: selectPlannable(pools, projectDir) })
      return
    }
    const items = withNeededSecs(planned, projectDir, plan.played_secs).filter(
      (entry) => !isNormalized(entry),
    )
    if (items.length > 0) mediaPoolRef.send({ type: 'NORMALIZE', items })
    else batchRef.send({ type: 'START_BATCH', plan })
  }

  const subscriptions = [
    mediaPoolRef.on('normalizeFailed', ({ problem }) =>
      batchRef.send({ type: 'PREPARATION_FAILED', problem }),
    ),
    mediaPoolRef.subscribe(keepInStep),
    batchRef.subscribe(keepInStep),
  ]
  keepInStep()
  return () => {
    for (const subscription of subscriptions) subscription.unsubscribe()
  }
})

/** All that the number of possible videos depends on; null while some section has no clip. */
function estimateSignature(pools: MediaPools, settings: BatchSettings): string | null {
  const clips = selectEstimatable(pools)
  if (!hasEnoughFiles(clips)) return null
  const lengths = Object.values(clips).map((pool) => pool.map(({ id, duration }) => [id, duration]))
  return JSON.stringify([estimateArgs(settings), lengths])
}
