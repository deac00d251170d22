/*
 * Checks the speed and the end of scrolling during a drag, with animation frames run by hand. The
 * stubs keep the one pending frame, and a fake scrollLeft stops at its limits as a real one does.
 */
import { expect, test, vi } from 'vitest'
import { createDragAutoScroll } from './dragAutoScroll'

/** Drags something in a timeline that is seen from 100 to 500 px, and can scroll by 100. */
function startDrag() {
  let frame: FrameRequestCallback | undefined
  vi.stubGlobal('requestAnimationFrame', (next: FrameRequestCallback) => {
    frame = next
    // Must not be 0, which the code under test takes for no frame pending.
    return 1
  })
  vi.stubGlobal('cancelAnimationFrame', () => {
    frame = undefined
  })
  let scrolled = 50
  const timeline = Object.defineProperty(document.createElement('div'), 'scrollLeft', {
    get: () => scrolled,
    set: (to: number) => {
      scrolled = Math.min(Math.max(to, 0), 100)
    },
  })
  timeline.dataset.timelineScroll = ''
  timeline.getBoundingClientRect = () => new DOMRect(100, 0, 400, 64)
  const dragged = timeline.appendChild(document.createElement('div'))
  const onScrolled = vi.fn()
  const { track, stop } = createDragAutoScroll(onScrolled)
  return {
    onScrolled,
    stop,
    dragTo: (clientX: number) => track(clientX, 30, dragged),
    /** How far the timeline has scrolled once so many frames were drawn. */
    after(frames: number) {
      for (let count = 0; count < frames; count++) {
        const draw = frame
        // Cleared before the draw, which may request the next frame.
        frame = undefined
        draw?.(0)
      }
      return scrolled
    },
  }
}

// The edge zones are 40 px deep, so 120 lies 20 px inside the left one: half of the fastest 20 px.
// At 461 the depth is 1 px, and 0.5 is rounded up to 1.
test.each([
  [140, 0],
  [120, -10],
  [100, -20],
  [20, -20],
  [461, 1],
  [900, 20],
])('at %d px it scrolls by %d a frame', (clientX, speed) => {
  const { dragTo, after } = startDrag()
  dragTo(clientX)
  expect(after(2)).toBe(50 + 2 * speed)
})

test('scrolls on under a resting pointer, to the end and no further than the drag', () => {
  const { dragTo, after, onScrolled, stop } = startDrag()
  dragTo(500)
  expect(after(9)).toBe(100)
  // From 50 it goes to 70, 90 and 100; the later frames move nothing and so report nothing.
  expect(onScrolled.mock.calls).toEqual([
    [500, 30],
    [500, 30],
    [500, 30],
  ])
  dragTo(100)
  expect(after(1)).toBe(80)
  stop()
  expect(after(3)).toBe(80)
})
