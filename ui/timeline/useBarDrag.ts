import type { PointerEvent, RefObject } from 'react'
import { useDragged } from './useDragged'
import { timeAt, useTimelineDrag } from './useTimelineDrag'

/** What of a bar is dragged: all of it, or one of its ends. */
export type BarPart = 'move' | 'start' | 'end'

interface BarDrag<Bar, Times> {
  bar: Bar
  part: BarPart
  /** The time at which it began. */
  anchor: number
  /** Null until the pointer has moved. */
  times: Times | null
}

interface BarDragProps<Bar, Times> {
  /** As wide as the whole duration. */
  boxRef: RefObject<Element | null>
  /** In seconds. */
  duration: number
  /** What becomes of a bar that is dragged by so many seconds, and up or down to `clientY`. */
  drag(bar: Bar, part: BarPart, by: number, clientY: number): Times
  /** Told once a drag has ended; a mere press is none. */
  onDragged(bar: Bar, times: Times): void
  /** Whole bars can be moved to other lanes, to which the timeline scrolls. */
  betweenLanes?: boolean
}

/**
 * Lets the user move a `TimelineBar`, or one of its ends. A bar that stands alone gets the handlers,
 * or else the lane of all. Its own `onPointerDown` selects or refuses, and calls `begin` for a drag.
 */
export function useBarDrag<Bar, Times>({ boxRef, duration, ...props }: BarDragProps<Bar, Times>) {
  const { shown, latest, show } = useDragged<BarDrag<Bar, Times>>()

  const { onPointerDown, ...handlers } = useTimelineDrag(
    (clientX, clientY) => {
      if (!latest.current) return
      const { bar, part, anchor } = latest.current
      const by = timeAt(clientX, boxRef.current, duration) - anchor
      const times = props.drag(bar, part, by, clientY)
      if (times !== latest.current.times) show({ ...latest.current, times })
    },
    () => {
      const drag = latest.current
      show(null)
      if (drag && drag.times !== null) props.onDragged(drag.bar, drag.times)
    },
    () => props.betweenLanes === true && latest.current?.part === 'move',
  )
  return {
    handlers,
    /** Until the user lets go; its `times` are those to draw. */
    dragged: shown,
    begin(event: PointerEvent, bar: Bar) {
      onPointerDown(event)
      const grip = (event.target as Element).closest<HTMLElement>('[data-part]')
      const part = (grip?.dataset.part as BarPart | undefined) ?? 'move'
      show({ bar, part, anchor: timeAt(event.clientX, boxRef.current, duration), times: null })
    },
  }
}
