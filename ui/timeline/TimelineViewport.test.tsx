/*
 * Tests how the timeline's view moves when the user zooms, scrolls or plays. A `Clock` takes the
 * part of the player, and widths are computed from styles, so that places in the window can be
 * checked in pixels. `openTimeline` draws the timeline and returns the actions and measurements
 * that both tests use.
 */
import { act, useRef } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '../i18n/i18n'
import { press } from '../testing/press'
import { render } from '../testing/render'
import { TimelineViewport } from './TimelineViewport'
import { useTimelineZoom } from './timelineZoom'
import { ZoomControls } from './ZoomControls'

await i18n.changeLanguage('en')

/**
 * Unzoomed, 100 s fill 1000 px, so a second takes 10 px.
 */
const WINDOW_PX = 1000
const DURATION = 100

/** A player whose frames come when the test says so. */
class Clock extends EventTarget {
  currentTime = 0
  paused = true

  /**
   * "play" ends the pause; any other event leaves `paused` as it is.
   */
  tell(event: string) {
    this.paused = event !== 'play' && this.paused
    this.dispatchEvent(new Event(event))
  }
  /**
   * The time is set before the event, so that listeners read the new one.
   */
  seek(time: number) {
    this.currentTime = time
    this.tell('seeking')
  }
  /**
   * Runs the callback that was last requested, as the browser would with its next frame.
   */
  playTo(time: number) {
    this.currentTime = time
    nextFrame?.(0)
  }
}

let nextFrame: FrameRequestCallback | undefined
beforeEach(() => {
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => {
    nextFrame = callback
    return 1
  })
  // The document of the tests has no layout.
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(WINDOW_PX)
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockImplementation(function (
    this: HTMLElement,
  ) {
    // A width of "250%" gives 2500 px. This is how a zoom becomes measurable.
    return (Number.parseFloat(this.style.width) / 100) * WINDOW_PX
  })
})

function Timeline({ clock }: { clock: Clock }) {
  const zoom = useTimelineZoom(DURATION)
  return (
    <>
      <ZoomControls zoom={zoom} />
      <TimelineViewport
        zoom={zoom}
        boxRef={useRef(null)}
        videoRef={useRef(clock)}
        duration={DURATION}
      >
        {null}
      </TimelineViewport>
    </>
  )
}

async function openTimeline() {
  const clock = new Clock()
  const page = await render(<Timeline clock={clock} />)
  const view = page.querySelector('[data-timeline-scroll]') as HTMLElement
  const box = view.firstElementChild as HTMLElement
  return {
    clock,
    /** Where a time is in the window, in pixels from its left edge. */
    placeOf: (time: number) => Math.round((time / DURATION) * box.offsetWidth - view.scrollLeft),
    timeInMiddle: () => ((view.scrollLeft + WINDOW_PX / 2) / box.offsetWidth) * DURATION,
    zoomAt: (clientX: number, deltaY: number) =>
      act(async () => {
        const turn = new WheelEvent('wheel', { deltaY })
        view.dispatchEvent(Object.assign(turn, { clientX, ctrlKey: true }))
      }),
    scrollTo: (time: number) =>
      act(async () => {
        // Brings this time to the left edge. The event is sent by hand to tell the view of it.
        view.scrollLeft = (time / DURATION) * box.offsetWidth
        view.dispatchEvent(new Event('scroll'))
      }),
  }
}

test('a zoom keeps in place what the pointer is at, else the playhead, else the middle', async () => {
  const { clock, placeOf, timeInMiddle, zoomAt, scrollTo } = await openTimeline()
  clock.seek(10)
  // At 10 px a second, 400 px is where 40 s lies. The playhead at 10 s is in sight too, but the
  // pointer goes first.
  await zoomAt(400, -100)
  expect(placeOf(40)).toBe(400)

  clock.seek(50)
  const place = placeOf(50)
  await press('Zoom in')
  expect(placeOf(50)).toBe(place)

  // The view now begins at 60 s, so the playhead at 50 s is out of sight and the middle is kept
  // instead.
  await scrollTo(60)
  const middle = timeInMiddle()
  await press('Zoom in')
  expect(placeOf(middle)).toBe(WINDOW_PX / 2)
})

test('the view follows what plays until the user scrolls away', async () => {
  const { clock, placeOf, zoomAt, scrollTo } = await openTimeline()
  // With the pointer at 0, the view still begins at the start of the film.
  for (let turn = 0; turn < 8; turn++) await zoomAt(0, -25) // a window shows 13.5 s
  clock.tell('play')
  clock.playTo(13)
  expect(placeOf(13)).toBe(961)
  // At about 74 px a second this would be at 990 px, still inside the window. The view moves on
  // shortly before the edge, and puts the playhead 100 px from the left.
  clock.playTo(13.4)
  expect(placeOf(13.4)).toBe(100)

  await scrollTo(60)
  // 14 s lies outside the view that the user has chosen, which therefore stays.
  clock.playTo(14)
  expect(placeOf(60)).toBe(0)
  // The view reaches from 60 s to about 73.5 s, so 61 s lies in it and following begins again; 75
  // s then moves the view.
  clock.playTo(61) // in sight again
  clock.playTo(75)
  expect(placeOf(75)).toBe(100)

  await scrollTo(20)
  // A seek brings the playhead into sight even after the user has scrolled away.
  clock.seek(90)
  expect(placeOf(90)).toBe(100)
})
