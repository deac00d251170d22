/*
 * Keeps one mounted hook alive through several edits by holding its arguments in state, for the
 * zoom and the longest length it stores must outlast them. Results are read from `current` again
 * after each edit.
 */
import { act, useState } from 'react'
import { expect, test } from 'vitest'
import { renderHook } from '../testing/render'
import { useTimelineScale } from './timelineZoom'

const WINDOW_PX = 1000

async function openTimeline(endSec: number) {
  const timeline = await renderHook(() => {
    const [now, setNow] = useState({ endSec, isHeld: false })
    return { setNow, ...useTimelineScale(now.endSec, WINDOW_PX, now.isHeld) }
  })
  return {
    timeline,
    edit: (endSec: number, isHeld = false) =>
      act(async () => timeline.current.setNow({ endSec, isHeld })),
  }
}

test('a second stays as long as it is while the video grows, until all of it is to be seen', async () => {
  const { timeline, edit } = await openTimeline(12)
  const { zoom } = timeline.current.zoom
  // For 12 s, 920 / 12 would give about 77 pixels a second, so the usual 48 was stored, and it
  // stays.
  await edit(3600)
  expect(timeline.current.zoom.zoom).toBe(zoom)
  expect(timeline.current.length).toBeGreaterThan(3600 * zoom)
  await act(async () => timeline.current.zoom.fit())
  expect(timeline.current.zoom.zoom * 3600).toBeLessThan(WINDOW_PX)
  expect(timeline.current.length).toBe(WINDOW_PX)
})

test('a timeline gets no shorter under the hand that shortens it', async () => {
  const { timeline, edit } = await openTimeline(60)
  await act(async () => timeline.current.zoom.set(48))
  const { length } = timeline.current
  // 60 s at 48 need 2960 pixels, 30 s only 1520; the hold keeps the former.
  await edit(30, true)
  expect(timeline.current.length).toBe(length)
  await edit(30)
  expect(timeline.current.length).toBeLessThan(length)
})
