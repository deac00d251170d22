import { useReactFlowStoreApi } from '@xyflow/react'
import { useEffect, useEffectEvent } from 'react'
import { useFollowFocus } from './FollowFocus'
import { useShowAgain } from './useShowView'

const SETTLED_MS = 150

/** Goes on showing what belongs together, and where the keyboard is, when the window has another size. */
export function FollowWindow() {
  const { nodesStore, viewportStore } = useReactFlowStoreApi()
  const showAgain = useShowAgain()
  const followFocus = useFollowFocus()
  const follow = useEffectEvent(() => {
    showAgain()
    document.activeElement?.scrollIntoView({ block: 'nearest', inline: 'nearest' }) // in its list
    requestAnimationFrame(followFocus)
  })
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    function wait() {
      clearTimeout(timer)
      timer = setTimeout(() => {
        timer = undefined
        follow()
      }, SETTLED_MS)
    }
    const stops = [
      viewportStore.subscribe((now, before) => {
        if (now.width !== before.width || now.height !== before.height) wait()
      }),
      // The steps grow with the window, and make way for each other.
      nodesStore.subscribe(() => timer && wait()),
    ]
    return () => {
      for (const stop of stops) stop()
      clearTimeout(timer)
    }
  }, [nodesStore, viewportStore])
  return null
}
