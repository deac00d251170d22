import type { BarPart } from '../../../timeline/useBarDrag'
import { LONGEST_SEC, toTenths } from '../design/layerTimes'

/** A time that something is seen, in seconds. */
export interface TimeRange {
  start: number
  hold: number
}

const LATEST_START_SEC = 600

const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)

/** What becomes of a range that is dragged by so many seconds. */
export function dragRange(
  { start, hold }: TimeRange,
  part: BarPart,
  by: number,
  { duration, holdMin }: { duration: number; holdMin: number },
): TimeRange {
  if (part === 'end') {
    const seen = Math.min(hold, duration - start) // the video may be over before the title is
    return { start, hold: toTenths(clamp(seen + by, holdMin, LONGEST_SEC)) }
  }
  if (part === 'move') {
    const latest = clamp(duration - holdMin, 0, LATEST_START_SEC)
    return { start: toTenths(clamp(start + by, 0, latest)), hold }
  }
  const end = start + hold
  const moved = toTenths(clamp(start + by, Math.max(0, end - LONGEST_SEC), end - holdMin))
  return { start: moved, hold: toTenths(end - moved) }
}
