import type { Expression } from '../../lib/media/expressions'
import { rounded } from '../../lib/media/filters'
import type { Area } from '../../overlay/cutOut'

/** Where the middle of a layer is in the frame, and how it lies there; in pixels and degrees. */
interface Place {
  x: number
  y: number
  width: number
  rotation: number
}

/** Shadows and outlines reach no further beyond a layer. */
const MOST_BEYOND = 100

/**
 * A picture as large as `area`, opaque where a layer is revealed: on the left, up to `shown` of its width,
 * and at 1 everywhere. The edge is drawn once, across the layer however that is turned, and then moves.
 */
export function revealMask(layer: Place, area: Area, shown: Expression, frames: string) {
  const angle = (layer.rotation * Math.PI) / 180
  const [alongX, alongY] = [Math.cos(angle), Math.sin(angle)]
  const way = layer.width + MOST_BEYOND
  const [left, top] = [Math.max(0, way * alongX), Math.max(0, way * alongY)]
  const width = area.width + Math.ceil(way * Math.abs(alongX))
  const height = area.height + Math.ceil(way * Math.abs(alongY))

  const middle = (left + layer.x - area.x) * alongX + (top + layer.y - area.y) * alongY
  const [stepX, stepY] = [rounded(alongX, 6), rounded(alongY, 6)]
  const inside = `${rounded(middle - layer.width / 2 + 0.5)}-(X+0.5)*${stepX}-(Y+0.5)*${stepY}`
  const gone = `(${rounded(layer.width)}*st(0,${shown})+${MOST_BEYOND}*gte(ld(0),1))`
  const window = [`x='${rounded(left)}-${stepX}*${gone}'`, `y='${rounded(top)}-${stepY}*${gone}'`]
  return [
    `color=black:s=${width}x${height},format=yuva444p,trim=end_frame=1`,
    `geq=lum=0:cb=128:cr=128:a='255*clip(${inside},0,1)'`,
    `${frames},crop=${area.width}:${area.height}:${window.join(':')}`,
  ].join()
}
