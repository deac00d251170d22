import { useEffect, useEffectEvent, useState } from 'react'
import { seenPart } from './seenPart'

const EDGE_PX = 40
/** Lanes are low, and the user is to reach the first and last one that are seen. */
const LANE_EDGE_PX = 12
const FASTEST_PX = 20

/**
 * While something is dragged near an edge of its timeline or beyond, the timeline scrolls: the
 * nearest element with `data-timeline-scroll`. `onScrolled` gets where the pointer is meanwhile.
 */
export function createDragAutoScroll(onScrolled: (clientX: number, clientY: number) => void) {
  let nextFrame = 0
  let pointer = { clientX: 0, clientY: 0, betweenLanes: false }
  let scroller: Element | null = null

  function scroll() {
    nextFrame = 0
    if (!scroller) return
    const { clientX, clientY, betweenLanes } = pointer
    const { left, right, top, bottom } = seenPart(scroller)
    const across = speedAt(clientX, left, right, EDGE_PX)
    const down = betweenLanes ? speedAt(clientY, top, bottom, LANE_EDGE_PX) : 0
    if (across === 0 && down === 0) return
    const { scrollLeft, scrollTop } = scroller
    if (across !== 0) scroller.scrollLeft += across
    if (down !== 0) scroller.scrollTop += down
    if (scroller.scrollLeft !== scrollLeft || scroller.scrollTop !== scrollTop) {
      onScrolled(clientX, clientY)
    }
    nextFrame = requestAnimationFrame(scroll)
  }

  return {
    /** What is dragged `betweenLanes` also leads up and down. */
    track(clientX: number, clientY: number, dragged: Element, betweenLanes = false) {
      pointer = { clientX, clientY, betweenLanes }
      scroller ??= dragged.closest('[data-timeline-scroll]')
      nextFrame ||= requestAnimationFrame(scroll)
    },
    stop() {
      cancelAnimationFrame(nextFrame)
      nextFrame = 0
      scroller = null
    },
  }
}

/** In pixels a frame, below zero towards `from`. */
function speedAt(pointer: number, from: number, to: number, edge: number) {
  const before = from + edge - pointer
  const after = pointer - (to - edge)
  const depth = Math.max(before, after)
  if (depth <= 0) return 0
  return Math.sign(after - before) * Math.ceil(Math.min(1, depth / edge) * FASTEST_PX)
}

export function useDragAutoScroll(onScrolled: (clientX: number, clientY: number) => void) {
  const latest = useEffectEvent(onScrolled)
  const [autoScroll] = useState(() => createDragAutoScroll((...pointer) => latest(...pointer)))
  useEffect(() => autoScroll.stop, [autoScroll])
  return autoScroll
}
