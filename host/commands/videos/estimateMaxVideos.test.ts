import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { expect, test } from 'vitest'
import type { PoolItem } from '../../../common/videos'
import { ProjectRegistry } from '../../services/ProjectRegistry'
import { WorkerThread } from '../../services/WorkerThread'
import { estimateMaxVideos } from './estimateMaxVideos'
import { StorageManager } from './StorageManager'

const item: Partial<PoolItem> = {
  fileName: 'clip.mp4',
  duration: 20,
  isSelected: true,
  normalizeStatus: 'pending',
  originalPath: '/clip.mp4',
}
const video = { vOpen: [item], vBody: [item], vEnd: [item] }
const voice = { aOpen: [item, item], aBody: [item], aEnd: [item, item, item] }

// With voice-over, 2 openings, 1 body and 3 endings make 6 sounds. The empty pool shows the early
// answer: had the plan been used, there would be 7 videos.
test.each([
  ['without voice-over', video, { max_audio: 0, max_video: 7, new_video: 5 }],
  ['with voice-over', { ...video, ...voice }, { max_audio: 6, max_video: 7, new_video: 5 }],
  [
    'none for an empty pool',
    { ...video, ...voice, vEnd: [] },
    { max_audio: 0, max_video: 0, new_video: 0 },
  ],
])('estimates the videos %s', async (_, pools, expected) => {
  const dir = await mkdtemp(join(tmpdir(), 'estimate-'))
  await writeFile(join(dir, 'media-pool.json'), JSON.stringify(pools))
  const plan = { pair_count: 7, repeated_count: 2, stop_reason: null }
  // A plan of 7 pairs with 2 repeated leaves 5 new videos.
  const thread = Layer.succeed(WorkerThread, { run: () => Effect.succeed(plan as never) })
  const storage = StorageManager.layer(dir).pipe(Layer.provide(ProjectRegistry.layer(dir)))
  const estimate = estimateMaxVideos(dir, 2).pipe(Effect.provide(Layer.merge(storage, thread)))
  expect(await Effect.runPromise(estimate)).toEqual({ ...expected, stop_reason: null })
  await rm(dir, { recursive: true })
})
