import type { Rect, Viewport } from '@xyflow/react'

/**
 * What is to be seen together, as lists of node ids. Where there is no room for the first list, it is
 * the next, and of the last one as much as there is room for.
 */
export type CanvasView = readonly (readonly string[])[]

type Pane = Pick<Rect, 'width' | 'height'>

/** Beside the steps there is room for the zoom buttons, and above them for the hint and the signposts. */
const LEFT = 44
const TOP = 60
/** Below them, the edge of the canvas is seen. */
const BOTTOM = 16
/** The smallest texts can just be read in their own size; the user rather moves the view. */
const READABLE = 1
/** For a step, from its title to its end, at the zoom that the canvas opens with. */
export const roomAt = (lockedZoom: number | null) =>
  `calc((100cqh - ${TOP + BOTTOM}px) / ${lockedZoom ?? READABLE})`
/** With less, a step with a list shows too little of it. */
export const LEAST_ROOM = 460

/** Shows the first of these that fits, from its top left corner on. */
export function viewportOf(bounds: Rect[], pane: Pane, lockedZoom: number | null): Viewport {
  const zoom = lockedZoom ?? READABLE
  const fits = ({ width, height }: Rect) =>
    LEFT + width * zoom <= pane.width && TOP + height * zoom <= pane.height
  const { x = 0, y = 0 } = bounds.find(fits) ?? bounds.at(-1) ?? {}
  return { x: LEFT - x * zoom, y: TOP - y * zoom, zoom }
}

/**
 * How high a step with a list is that has another one below it. Where both fit in the window, they fill
 * it together; else it has the window for itself, and this is null.
 */
export function roomAbove(
  below: { gap: number; height?: number },
  pane: Pane,
  lockedZoom: number | null,
): number | null {
  if (!below.height || !pane.height) return LEAST_ROOM // until both are measured
  const all = (pane.height - TOP - BOTTOM) / (lockedZoom ?? READABLE)
  const room = all - below.gap - below.height
  return room < LEAST_ROOM ? null : room
}
