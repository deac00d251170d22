import type { ActorRefFrom } from 'xstate'
import type { PoolItem, PoolKey } from '../../../../common/videos'
import { workIn } from '../../../project/work'
import type { AddToPool, mediaPoolMachine } from './mediaPoolMachine'
import { newPoolItems } from './pools'
import { loadPools, savePools } from './storedPools'
import { type VideoWork, videoWork } from './videoWork'

type MediaPool = ActorRefFrom<typeof mediaPoolMachine>

/** A folder that is dropped again adds only what is new in it, and files that failed before. */
export function addToPool(mediaPoolRef: MediaPool, key: PoolKey, paths: string[]): void {
  const added = newPaths(mediaPoolRef.getSnapshot().context.pools[key], paths)
  if (added.length > 0) mediaPoolRef.send({ type: 'ADD_TO_POOL', key, paths: added })
}

/** What another tool hands on. The user is led there, also to what was there before. */
export function receiveInPool({ mediaPoolRef, arrivals }: VideoWork, event: AddToPool): void {
  const pool = () => mediaPoolRef.getSnapshot().context.pools[event.key]
  const before = pool()
  mediaPoolRef.send(event)
  const added = pool().filter((item) => !before.includes(item))
  const paths = added.map(({ originalPath }) => originalPath)
  arrivals.set((known) => new Map([...known, [event.key, paths]]))
}

/** For files that took long to arrive: their project may be closed by now, or open once more. */
export async function addToPoolOf(
  projectDir: string,
  key: PoolKey,
  paths: string[],
): Promise<void> {
  const open = workIn(projectDir, videoWork)
  if (open) return addToPool(open.mediaPoolRef, key, paths)
  const pools = await loadPools(projectDir)
  const added = newPoolItems(newPaths(pools[key], paths))
  savePools(projectDir, { ...pools, [key]: [...pools[key], ...added] })
}

function newPaths(items: PoolItem[], paths: string[]) {
  const known = items
    .filter(({ normalizeStatus }) => normalizeStatus !== 'error')
    .map(({ originalPath }) => originalPath)
  return paths.filter((path) => !known.includes(path))
}
