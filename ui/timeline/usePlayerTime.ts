import { useCallback, useSyncExternalStore } from 'react'
import { onEachFrame, type PlayerRef, timeOf } from './player'

/**
 * What `select` makes of the second that is seen. While the video plays, the component is drawn anew
 * only when that changes.
 */
export function usePlayerTime<Value extends string | number | boolean>(
  playerRef: PlayerRef,
  select: (sec: number) => Value,
): Value {
  const subscribe = useCallback(
    (onChange: () => void) =>
      playerRef.current ? onEachFrame(playerRef.current, onChange) : () => {},
    [playerRef],
  )
  return useSyncExternalStore(subscribe, () =>
    select(playerRef.current ? timeOf(playerRef.current) : 0),
  )
}
