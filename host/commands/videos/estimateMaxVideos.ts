/*
 * Reads the usable clips and the videos already made from storage, has a worker thread plan
 * combinations of them, and turns the counts of that plan into the estimate. The plan itself is
 * dropped.
 */
import { Effect } from 'effect'
import type { SectionDurations } from '../../../common/videos'
import { WorkerThread } from '../../services/WorkerThread'
import { StorageManager } from './StorageManager'

const MOST_ESTIMATED = 1000

/** How many distinct videos the pools allow, found by planning them. */
export const estimateMaxVideos = Effect.fnUntraced(function* (
  storageDir: string,
  tolerance: number,
  sectionDurations?: SectionDurations,
) {
  const storage = yield* StorageManager
  const clips = yield* storage.getEstimatableItems(storageDir)
  const { vOpen, vBody, vEnd, aOpen, aBody, aEnd } = clips
  // A video needs a clip from each of the three parts, so nothing is loaded or planned when one is
  // empty.
  if (vOpen.length === 0 || vBody.length === 0 || vEnd.length === 0) {
    return { max_audio: 0, max_video: 0, new_video: 0, stop_reason: null }
  }
  const thread = yield* WorkerThread
  const made = yield* storage.loadMadeVideos(storageDir)
  const request = { clips, count: MOST_ESTIMATED, tolerance, sectionDurations, made }
  const plan = yield* thread.run('generateComboSpecs', request)
  const { pair_count: max_video, repeated_count, stop_reason } = plan
  // One sound per choice of opening, body and ending, thus 0 when one of these lists is empty.
  const max_audio = aOpen.length * aBody.length * aEnd.length
  return { max_audio, max_video, new_video: max_video - repeated_count, stop_reason }
})
