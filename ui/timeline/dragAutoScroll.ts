import { useEffect, useEffectEvent, useState } from 'react'

const EDGE_PX = 40
const FASTEST_PX = 20

/**
 * While something is dragged near an edge of its timeline or beyond, the timeline scrolls: the
 * nearest element with `data-timeline-scroll`. `onScrolled` gets where the pointer is meanwhile.
 */
export function createDragAutoScroll(onScrolled: (clientX: number) => void) {
  let nextFrame = 0
  let pointer = 0
  let scroller: Element | null = null

  function scroll() {
    nextFrame = 0
    const speed = scroller ? speedAt(pointer, scroller.getBoundingClientRect()) : 0
    if (!scroller || speed === 0) return
    const before = scroller.scrollLeft
    scroller.scrollLeft += speed
    if (scroller.scrollLeft !== before) onScrolled(pointer)
    nextFrame = requestAnimationFrame(scroll)
  }

  return {
    track(clientX: number, dragged: Element) {
      pointer = clientX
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

/** In pixels a frame, to the left below zero. */
function speedAt(pointer: number, { left, right }: DOMRect) {
  const intoLeft = left + EDGE_PX - pointer
  const intoRight = pointer - (right - EDGE_PX)
  const depth = Math.max(intoLeft, intoRight)
  if (depth <= 0) return 0
  return Math.sign(intoRight - intoLeft) * Math.ceil(Math.min(1, depth / EDGE_PX) * FASTEST_PX)
}

export function useDragAutoScroll(onScrolled: (clientX: number) => void) {
  const latest = useEffectEvent(onScrolled)
  const [autoScroll] = useState(() => createDragAutoScroll((clientX) => latest(clientX)))
  useEffect(() => autoScroll.stop, [autoScroll])
  return autoScroll
}
