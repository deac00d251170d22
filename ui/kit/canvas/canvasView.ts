import type { Rect, Viewport } from '@xyflow/react'
import { clamp } from '../../../common/arithmetic'

/**
 * What is to be seen together, as lists of node ids. Where there is no room for the first list, it is
 * the next, and of the last one as much as there is room for.
 */
export type CanvasView = readonly (readonly string[])[]

type Pane = Pick<Rect, 'width' | 'height'>

const LEFT = 48
const TOP = 52 // a card's label stands above it
/** Where there is room, the label is also free of what stands at the top of the canvas. */
const FREE_TOP = 92
const BOTTOM = 16
/** The smallest texts can just be read in their own size; the user rather moves the view. */
const READABLE = 1

/** Shows the first of these that fits, from its top left corner on. */
export function viewportOf(bounds: Rect[], pane: Pane, lockedZoom: number | null): Viewport {
  const zoom = lockedZoom ?? READABLE
  const fits = ({ width, height }: Rect) =>
    LEFT + width * zoom <= pane.width && TOP + height * zoom <= pane.height
  const { x = 0, y = 0, height = 0 } = bounds.find(fits) ?? bounds.at(-1) ?? {}
  const top = clamp(pane.height - height * zoom - BOTTOM, TOP, FREE_TOP)
  return { x: LEFT - x * zoom, y: top - y * zoom, zoom }
}
