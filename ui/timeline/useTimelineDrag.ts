import type { PointerEvent, RefObject } from 'react'
import { useDragAutoScroll } from './dragAutoScroll'
import { seenPart } from './seenPart'

/**
 * The time at a place of the page. Beyond the part of the timeline that is seen it is that at the
 * edge, so that nothing is dragged out of sight.
 */
export function timeAt(clientX: number, box: Element | null, duration: number): number {
  if (!box) return 0
  const { left, width } = box.getBoundingClientRect()
  const scroller = box.closest('[data-timeline-scroll]')
  const seen = scroller && seenPart(scroller)
  const x = seen ? Math.min(Math.max(clientX, seen.left + 1), seen.right - 1) : clientX
  return width === 0 ? 0 : Math.min(Math.max((x - left) / width, 0), 1) * duration
}

/**
 * What an element needs to be dragged along its timeline, which scrolls on at its edges. `onMove`
 * gets where the pointer is, and `onEnd` comes after it, also when the system ends the drag. What goes
 * `betweenLanes` has the timeline scroll up and down as well.
 */
export function useTimelineDrag(
  onMove: (clientX: number, clientY: number) => void,
  onEnd?: () => void,
  betweenLanes?: () => boolean,
) {
  const autoScroll = useDragAutoScroll(onMove)
  return {
    onPointerDown({ currentTarget, pointerId }: PointerEvent) {
      currentTarget.setPointerCapture(pointerId)
    },
    onPointerMove({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
      if (!currentTarget.hasPointerCapture(pointerId)) return
      onMove(clientX, clientY)
      autoScroll.track(clientX, clientY, currentTarget, betweenLanes?.())
    },
    onLostPointerCapture() {
      autoScroll.stop()
      onEnd?.()
    },
  }
}

/** Dragging this leads the player along; a mere press does too. */
export function useScrubDrag(
  onSeek: (seconds: number) => void,
  boxRef: RefObject<Element | null>,
  duration: number,
) {
  const seek = (clientX: number) => onSeek(timeAt(clientX, boxRef.current, duration))
  const drag = useTimelineDrag(seek)
  return {
    ...drag,
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0) return
      drag.onPointerDown(event)
      seek(event.clientX)
    },
  }
}
