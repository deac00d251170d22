import { useState } from 'react'

const CLOSEST_ZOOM = 100
/** In seconds: as much of hours of video fills the window then, for their parts are as short. */
const CLOSEST_VIEW = 30
const STEP = 1.25

export interface TimelineZoom {
  /** How many times as wide as the window on it the timeline is. */
  zoom: number
  max: number
  set(zoom: number): void
  zoomIn(): void
  zoomOut(): void
  fit(): void
}

const clamp = (zoom: number, max: number) => Math.min(Math.max(zoom, 1), max)

/** At the closest, a second of a short video fills the window. */
export function useTimelineZoom(duration: number): TimelineZoom {
  const [stored, setStored] = useState(1)
  const max = clamp(duration, Math.max(CLOSEST_ZOOM, duration / CLOSEST_VIEW))
  const zoom = clamp(stored, max)
  const set = (next: number) => setStored(clamp(next, max))
  return {
    zoom,
    max,
    set,
    zoomIn: () => set(zoom * STEP),
    zoomOut: () => set(zoom / STEP),
    fit: () => set(1),
  }
}
