import { type ActorRefFrom, fromCallback } from 'xstate'
import type { PoolItem } from '../../../../common/videos'
import { fileStateOf, GONE } from './fileState'
import type { mediaPoolMachine } from './mediaPoolMachine'
import { itemsAtRest } from './pools'

const LOOK_AGAIN_AFTER_MS = 2000

/**
 * Clips may be added while they are still being copied, as from a phone. So each is watched for a moment
 * once it was measured, and one that can't be used for as long as that lasts. It is read again when its
 * file has changed and come to rest.
 */
export const clipWatcher = fromCallback(
  ({ input: mediaPoolRef }: { input: ActorRefFrom<typeof mediaPoolMachine> }) => {
    /** The state of each file at the last look. */
    const seen = new Map<string, string>()
    /** With the states in which the files were still the same after a moment. */
    const settled = new Map<string, string | undefined>()
    let timer: ReturnType<typeof setTimeout> | undefined
    let isStopped = false

    const isWatched = ({ id, normalizeStatus, fileState }: PoolItem) =>
      normalizeStatus === 'error' || !settled.has(id) || settled.get(id) !== fileState
    const watched = () => itemsAtRest(mediaPoolRef.getSnapshot().context.pools).filter(isWatched)

    async function look() {
      const items = watched()
      const states = await Promise.all(items.map(({ originalPath }) => fileStateOf(originalPath)))
      if (isStopped) return
      const changing: string[] = []
      const ready: string[] = []
      items.forEach(({ id, normalizeStatus, normalizeError, fileState }, index) => {
        const [last, now = GONE] = [seen.get(id), states[index]]
        const before = normalizeStatus === 'error' ? (last ?? fileState) : fileState
        seen.set(id, now)
        if (before === undefined) return
        if (now === before) {
          if (now === last) settled.set(id, fileState)
          if (normalizeError === 'COPYING') ready.push(id)
        } else if (now !== GONE) changing.push(id)
        else if (normalizeStatus !== 'error') ready.push(id) // to be told that it is gone
      })
      if (changing.length > 0) mediaPoolRef.send({ type: 'FILES_CHANGE', ids: changing })
      if (ready.length > 0) mediaPoolRef.send({ type: 'LOOK_AGAIN', ids: ready })
      timer = undefined
      planLook()
    }

    function planLook() {
      if (timer === undefined && watched().length > 0) timer = setTimeout(look, LOOK_AGAIN_AFTER_MS)
    }

    const subscription = mediaPoolRef.subscribe(planLook)
    planLook()
    return () => {
      isStopped = true
      subscription.unsubscribe()
      clearTimeout(timer)
    }
  },
)
