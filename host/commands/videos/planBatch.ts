/*
 * Gathers what the planning of a batch needs and hands it to a worker thread: the request, a full
 * set of clip pools and what the project has stored about videos already made. The request and the
 * pool sizes are traced before the work, the number of plans after it.
 */
import { Effect } from 'effect'
import type { ChannelArgs } from '../../../common/channels'
import { type ClipSet, POOL_KEYS } from '../../../common/videos'
import { WorkerThread } from '../../services/WorkerThread'
import { StorageManager } from './StorageManager'
import { vgDebug, vgDebugBeginRun } from './videoGenLog'

const NO_CLIPS: ClipSet = { vOpen: [], vBody: [], vEnd: [], aOpen: [], aBody: [], aEnd: [] }

/** Plans the videos of a batch. This is its first step, so its trace begins here. */
export const planBatch = Effect.fnUntraced(function* (
  request: ChannelArgs<'generate_combo_specs'>[0],
) {
  vgDebugBeginRun('TẠO VIDEO')
  const { count, tolerance, sectionDurations } = request
  // A pool that the request leaves out becomes an empty list, so its length can be read below.
  const clips = { ...NO_CLIPS, ...request.clips }

  const sections = JSON.stringify(sectionDurations ?? null)
  const phase = `COMBO phase - requested count=${count}, tolerance=${tolerance}, sections=${sections}`
  vgDebug(`──── ${phase} ────`)
  vgDebug(`pools - ${POOL_KEYS.map((pool) => `${pool}=${clips[pool].length}`).join(' ')}`)

  const storage = yield* StorageManager
  const made = yield* storage.loadMadeVideos(request.projectDir)
  const thread = yield* WorkerThread
  // `clips` comes after the spread, so the filled set replaces the one in the request.
  const plan = yield* thread.run('generateComboSpecs', { ...request, clips, made })
  const combos = `voice combos=${plan.voice_combo_count}, video combos=${plan.video_combo_count}`
  vgDebug(`combo done - ${plan.specs.length} specs (${combos})`)
  return plan
})
