/*
 * Lists the shapes that can be added, each a full ShapeSpec with its size and colours.
 */
import type { ShapeSpec } from '../../../../common/editor'

/**
 * What line and arrow have in common: no height, fill or corners, so width and stroke alone set
 * their look.
 */
const line = { heightPx: 0, fill: null, cornerRadius: 0 }

/** In the order in which they are offered. */
export const SHAPE_PRESETS: ShapeSpec[] = [
  {
    kind: 'rectangle',
    widthPx: 640,
    heightPx: 360,
    cornerRadius: 32,
    fill: '#ffe14d',
    stroke: null,
    strokeWidth: 12,
  },
  {
    kind: 'ellipse',
    widthPx: 560,
    heightPx: 560,
    cornerRadius: 0,
    fill: null,
    stroke: '#ff5470',
    strokeWidth: 20,
  },
  { ...line, kind: 'line', widthPx: 720, stroke: '#ffffff', strokeWidth: 14 },
  { ...line, kind: 'arrow', widthPx: 640, stroke: '#22d3ee', strokeWidth: 22 },
]
