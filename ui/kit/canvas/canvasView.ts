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
/** The smallest texts can just be read in their own size; the user rather moves the view. */
const READABLE = 1

/** Shows the first of these that fits, from its top left corner on. */
export function viewportOf(bounds: Rect[], pane: Pane, lockedZoom: number | null): Viewport {
  const zoom = lockedZoom ?? READABLE
  const fits = ({ width, height }: Rect) =>
    LEFT + width * zoom <= pane.width && TOP + height * zoom <= pane.height
  const { x = 0, y = 0 } = bounds.find(fits) ?? bounds.at(-1) ?? {}
  return { x: LEFT - x * zoom, y: TOP - y * zoom, zoom }
}
