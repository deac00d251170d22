import { type ActorRefFrom, fromCallback } from 'xstate'
import { invokeFsStat } from '../../../client/ipcClient'
import type { mediaPoolMachine } from './mediaPoolMachine'
import { itemsAtRest } from './pools'

const LOOK_AGAIN_AFTER_MS = 2000

const GONE = 'gone'

const stateOf = (path: string) =>
  invokeFsStat(path).then(
    ({ size, mtime }) => `${size} ${mtime}`,
    () => GONE,
  )

/**
 * Clips may be added while they are still being copied, as from a phone. So each new one is watched for
 * a moment, and one that can't be used for as long as that lasts. It is read again when its file has
 * changed and come to rest.
 */
export const clipWatcher = fromCallback(
  ({ input: mediaPoolRef }: { input: ActorRefFrom<typeof mediaPoolMachine> }) => {
    /** The state of each file at the last look. */
    const seen = new Map<string, string>()
    /** Files that didn't change between two looks. */
    const settled = new Set<string>()
    let timer: ReturnType<typeof setTimeout> | undefined
    let isStopped = false

    const watched = () =>
      itemsAtRest(mediaPoolRef.getSnapshot().context.pools).filter(
        ({ id, normalizeStatus }) => normalizeStatus === 'error' || !settled.has(id),
      )

    async function look() {
      const items = watched()
      const states = await Promise.all(items.map(({ originalPath }) => stateOf(originalPath)))
      if (isStopped) return
      const changing: string[] = []
      const ready: string[] = []
      items.forEach(({ id, normalizeError }, index) => {
        const [before, now = GONE] = [seen.get(id), states[index]]
        seen.set(id, now)
        if (before === undefined) return
        if (now === before) {
          settled.add(id)
          if (normalizeError === 'COPYING') ready.push(id)
        } else {
          settled.delete(id)
          if (now !== GONE) changing.push(id)
        }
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
