/*
 * Loads what a project has stored and starts the actors that keep its clips and its batch going
 * apart from any screen. File events flow into the pool actor, while the starter and the watcher
 * are handed the actors they work with. Each change in the pool or the batch recomputes one phase,
 * and the end of a job, as seen from that phase, turns into news for the user. Whoever calls
 * `start` has to call `stop` on the result, which ends the listeners and then the actors.
 */
import { type Atom, createAtom } from '@xstate/store-react'
import { type ActorRefFrom, createActor, type SnapshotFrom } from 'xstate'
import { batchSettings, type PoolKey } from '../../../../common/videos'
import { reportActorError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { trackFlowEnd } from '../../../online/trackFlow'
import { hearDeleted, hearMade } from '../../../project/madeFiles'
import { loadProjectSettings } from '../../../project/projectDraft'
import type { News, ProjectWork, RunningWork } from '../../../project/work'
import { followJobs, newsOf } from '../../../project/workNews'
import { batchAutoStarter } from './batchAutoStarter'
import { batchMachine } from './batchMachine'
import { loadBatches } from './batchOutputs'
import { clipWatcher } from './clipWatcher'
import { mediaPoolMachine } from './mediaPoolMachine'
import { loadPools } from './storedPools'

export interface VideoWork extends RunningWork {
  mediaPoolRef: ActorRefFrom<typeof mediaPoolMachine>
  batchRef: ActorRefFrom<typeof batchMachine>
  /** Whether the user wanted videos before there was all that they need. */
  hasTried: Atom<boolean>
  /** The files that other tools have put into pools since the user was here. */
  arrivals: Atom<ReadonlyMap<PoolKey, string[]>>
}

/** A project's clips and its batch, which go on whatever screen the user is on. */
export const videoWork: ProjectWork<VideoWork> = {
  lossKey: 'leaveGuard.message',
  async start({ dir: projectDir }) {
    // The three loads run side by side. If one rejects, `start` rejects too, before an actor has
    // been made that would need stopping.
    const [pools, batches, settings] = await Promise.all([
      loadPools(projectDir),
      loadBatches(projectDir),
      loadProjectSettings(projectDir, 'batch-settings', batchSettings),
    ])
    const mediaPoolRef = createActor(mediaPoolMachine, {
      id: 'mediaPool',
      input: { projectDir, pools },
    }).start()
    const batchRef = createActor(batchMachine, {
      id: 'batch',
      input: { projectDir, batches, settings },
    }).start()
    // Both are given running actors, so the pool and the batch have to exist first.
    const starter = createActor(batchAutoStarter, { input: { mediaPoolRef, batchRef } }).start()
    const watcher = createActor(clipWatcher, { input: mediaPoolRef }).start()
    const stopHearing = [
      hearMade((made) => mediaPoolRef.send({ type: 'CHECK_FILES', made })),
      hearDeleted((paths) => mediaPoolRef.send({ type: 'FILES_DELETED', paths })),
    ]

    // The order of the checks decides: the batch is asked first, and the pool counts only once the
    // batch is at rest without an error. For example, a resting batch beside an idle pool that
    // still has copies gives 'settling', and 'idle' once the copies are gone.
    const phaseNow = () => {
      const batch = batchRef.getSnapshot()
      if (batch.status === 'error') return 'idle' // whoever opens the project again starts it anew
      if (!batch.hasTag('atRest')) return 'busy'
      if (batch.context.batchError) return 'settling' // until the user has come back to read it
      const pool = mediaPoolRef.getSnapshot()
      // Copies that are left are cleared away next.
      const isPoolDone = pool.matches('idle') && !pool.context.hasCopies
      // A failed pool counts as idle, since it would otherwise hold the project in 'settling' for
      // good.
      return isPoolDone || pool.status === 'error' ? 'idle' : 'settling'
    }
    const phase = createAtom<ReturnType<typeof phaseNow>>(phaseNow())
    const news = createAtom<News | null>(null)
    const stopFollowing = followJobs(phase, {
      // The batch is read when the job ends, not when the following is set up, so the news tells
      // the final count.
      onEnd: () => news.set(outcomeOf(batchRef.getSnapshot())),
    })
    const follow = () => phase.set(phaseNow())
    const error = (error: unknown) => {
      // After the report the phase is computed again, because an actor that failed sends no
      // further snapshot that would do it.
      reportActorError('video_work_failed')({ event: { error } })
      follow()
    }
    mediaPoolRef.subscribe({ next: follow, error })
    batchRef.subscribe({ next: follow, error })
    return {
      mediaPoolRef,
      batchRef,
      hasTried: createAtom(false),
      arrivals: createAtom<ReadonlyMap<PoolKey, string[]>>(new Map()),
      phase,
      news,
      stop() {
        const { tags, context } = batchRef.getSnapshot()
        // Leaving while the batch still runs is tracked as abandoned, with the number of videos
        // finished so far.
        if (!tags.has('atRest')) {
          trackFlowEnd('video', 'abandoned', { via: 'leave', count: context.completedCount })
        }
        // Listeners go first, so that no file event or phase change is handled while the actors
        // shut down. The watcher and the starter then stop before the two actors they were given.
        for (const stop of [stopFollowing, ...stopHearing]) stop()
        for (const actor of [watcher, starter, batchRef, mediaPoolRef]) actor.stop()
      },
    }
  },
}

/**
 * An error comes before the count, so a batch that made 3 videos and then failed is told as
 * failed. A cancelled batch gives empty news, as the user ended it.
 */
function outcomeOf(batch: SnapshotFrom<typeof batchMachine>): News {
  const { completedCount, batchError } = batch.context
  if (batchError) return { text: i18n.t(batchError.key, batchError.params), hasFailed: true }
  return batch.matches({ run: 'cancelled' }) ? {} : newsOf('made', completedCount, 0)
}
