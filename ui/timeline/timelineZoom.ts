import { useState } from 'react'
import { clamp } from '../../common/arithmetic'

const CLOSEST_ZOOM = 100
/** In seconds: as much of hours of video fills the window then, for their parts are as short. */
const CLOSEST_VIEW = 30
const STEP = 1.25

export interface TimelineZoom {
  /** How many times as wide as the window on it the timeline is, or else how many pixels a second has. */
  zoom: number
  min: number
  max: number
  /** Of the timeline, for its style. */
  width: string
  set(zoom: number): void
  zoomIn(): void
  zoomOut(): void
  /** Shows all of the timeline. */
  fit(): void
  isFit: boolean
}

/** At the closest, a second of a short video fills the window. */
export function useTimelineZoom(duration: number): TimelineZoom {
  const [stored, setStored] = useState(1)
  const max = clamp(duration, 1, Math.max(CLOSEST_ZOOM, duration / CLOSEST_VIEW))
  const zoom = clamp(stored, 1, max)
  const set = (next: number) => setStored(clamp(next, 1, max))
  return {
    zoom,
    min: 1,
    max,
    width: `${zoom * 100}%`,
    set,
    zoomIn: () => set(zoom * STEP),
    zoomOut: () => set(zoom / STEP),
    fit: () => set(1),
    isFit: zoom === 1,
  }
}

/** In pixels per second. */
const SCALE = { min: 16, usual: 48, max: 160 }
/** So much is free after the end, to drag something there. */
const ROOM_PX = 80

interface TimelineScale {
  zoom: TimelineZoom
  /** Of the timeline, in seconds. It goes on after its end, so that edits seldom change it. */
  duration: number
  /** How far the user can scroll, in pixels. */
  length: number
}

/**
 * For a timeline that grows and shrinks with each edit: a second stays as long as it is. While something
 * is held, the timeline doesn't get shorter, or it would run away from the pointer.
 */
export function useTimelineScale(endSec: number, windowPx: number, isHeld: boolean): TimelineScale {
  const fitting = endSec > 0 ? Math.max(1, windowPx - ROOM_PX) / endSec : SCALE.usual
  const [stored, setStored] = useState<number | null>(null)
  // At first all is seen, but not larger than usual.
  if (stored === null && windowPx > ROOM_PX) setStored(Math.min(SCALE.usual, fitting))
  const zoom = stored ?? SCALE.usual
  const min = Math.min(SCALE.min, fitting)
  const set = (next: number) => setStored(clamp(next, min, SCALE.max))

  const [longest, setLongest] = useState(0)
  const needed = Math.max(endSec * zoom + ROOM_PX, windowPx)
  const length = isHeld ? Math.max(longest, needed) : needed
  if (length !== longest) setLongest(length)
  const duration = 2 ** Math.ceil(Math.log2(length / zoom))

  return {
    duration,
    length,
    zoom: {
      zoom,
      min,
      max: SCALE.max,
      width: `${duration * zoom}px`,
      set,
      zoomIn: () => set(zoom * STEP),
      zoomOut: () => set(zoom / STEP),
      fit: () => set(fitting),
      isFit: zoom === clamp(fitting, min, SCALE.max),
    },
  }
}
