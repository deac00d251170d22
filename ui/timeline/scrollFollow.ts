/** How a timeline lies in the window on it, in pixels. */
export interface TimelineLayout {
  /** Of the timeline inside what is scrolled. */
  left: number
  width: number
  scrolled: number
  windowWidth: number
}

/** A time that stays at its distance from the left edge of the window while the zoom changes. */
export interface ZoomAnchor {
  time: number
  offset: number
}

const placeOf = (time: number, duration: number, { left, width }: TimelineLayout) =>
  left + (time / duration) * width

export function timeAtOffset(offset: number, duration: number, layout: TimelineLayout): number {
  const share = (layout.scrolled + offset - layout.left) / layout.width
  return Math.min(Math.max(share, 0), 1) * duration
}

/** The playhead where it is seen, and else the middle of the window. */
export function restingAnchor(
  playhead: number,
  duration: number,
  layout: TimelineLayout,
): ZoomAnchor {
  const offset = placeOf(playhead, duration, layout) - layout.scrolled
  if (offset >= 0 && offset <= layout.windowWidth) return { time: playhead, offset }
  const middle = layout.windowWidth / 2
  return { time: timeAtOffset(middle, duration, layout), offset: middle }
}

export const scrollToAnchor = (
  { time, offset }: ZoomAnchor,
  duration: number,
  layout: TimelineLayout,
): number => placeOf(time, duration, layout) - offset

/** Where to scroll so that the playhead is seen; null when it is, but for `margin` at the right. */
export function scrollToPlayhead(
  playhead: number,
  duration: number,
  layout: TimelineLayout,
  margin: number,
): number | null {
  const place = placeOf(playhead, duration, layout)
  const offset = place - layout.scrolled
  const isSeen = offset >= 0 && offset <= layout.windowWidth - margin
  return isSeen ? null : place - layout.windowWidth / 10
}
