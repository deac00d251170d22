import { clampNumber } from '../../../../common/configValues'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'

/** In pixels. */
export interface Size {
  width: number
  height: number
}

/** How far the pointer has gone, in pixels of the stage. */
export interface Drag {
  dx: number
  dy: number
}

export type Edge = 'left' | 'right' | 'top' | 'bottom'
export type Corner = `${'top' | 'bottom'}-${'left' | 'right'}`

/** Covers nearly all of the video: a press there is meant for what stands before it. */
export const isBackdrop = ({ kind, width, height }: FreeformLayer) =>
  kind === 'box' && width * height > 0.9

const NARROWEST = 0.005
const LOWEST = 0.001
const MOST_CROPPED = 0.95

const clamp = (value: number, min: number, max: number) => clampNumber(value, min, max, min)
const isEmpty = ({ width, height }: Size) => width <= 0 || height <= 0

const directionOf = ({ rotation }: FreeformLayer) => {
  const angle = (rotation * Math.PI) / 180
  return { cos: Math.cos(angle), sin: Math.sin(angle) }
}

/** What a way on the stage is along the layer's own sides. */
export function toLayerAxes(layer: FreeformLayer, dx: number, dy: number) {
  const { cos, sin } = directionOf(layer)
  return { lx: cos * dx + sin * dy, ly: -sin * dx + cos * dy }
}

export const isLayerCropped = ({ cropLeft, cropTop, cropRight, cropBottom }: FreeformLayer) =>
  cropLeft + cropTop + cropRight + cropBottom > 0

/** How large an image is on the stage: what is seen of it, and all of it. */
export function imageLayerSize(layer: FreeformLayer, stage: Size, natural: Size) {
  const visibleW = layer.width * stage.width
  const fullW = visibleW / (1 - layer.cropLeft - layer.cropRight)
  const fullH = (fullW * natural.height) / natural.width
  return { visibleW, fullW, fullH, visibleH: fullH * (1 - layer.cropTop - layer.cropBottom) }
}

const CROPS = {
  left: { crop: 'cropLeft', opposite: 'cropRight', outwards: -1 },
  right: { crop: 'cropRight', opposite: 'cropLeft', outwards: 1 },
  top: { crop: 'cropTop', opposite: 'cropBottom', outwards: -1 },
  bottom: { crop: 'cropBottom', opposite: 'cropTop', outwards: 1 },
} as const

/** Cuts an image at the dragged edge, or shows more of it there. The opposite edge stays in its place. */
export function cropLayerEdge(
  layer: FreeformLayer,
  edge: Edge,
  drag: Drag,
  stage: Size,
  natural: Size,
): FreeformLayer {
  if (isEmpty(stage) || isEmpty(natural)) return layer
  const { crop, opposite, outwards } = CROPS[edge]
  const { lx, ly } = toLayerAxes(layer, drag.dx, drag.dy)
  const { fullW, fullH } = imageLayerSize(layer, stage, natural)
  const isSide = edge === 'left' || edge === 'right'
  const [way, full] = isSide ? [lx, fullW] : [ly, fullH]
  // Beyond the whole frame's width, the image would shrink instead.
  const room = isSide ? ((1 - layer.width) * stage.width) / full : 1
  const cropped = clamp(
    layer[crop] - (outwards * way) / full,
    Math.max(0, layer[crop] - room),
    MOST_CROPPED - layer[opposite],
  )
  const growth = (layer[crop] - cropped) * full
  const middle = (outwards * growth) / 2
  return {
    ...moveAlongSides(layer, isSide ? middle : 0, isSide ? 0 : middle, stage),
    [crop]: cropped,
    width: isSide ? clamp(layer.width + growth / stage.width, NARROWEST, 1) : layer.width,
  }
}

/** Moves a layer by so many pixels along its own sides. */
function moveAlongSides(layer: FreeformLayer, along: number, down: number, stage: Size) {
  const { cos, sin } = directionOf(layer)
  return {
    ...layer,
    x: clamp(layer.x + (along * cos - down * sin) / stage.width, 0, 1),
    y: clamp(layer.y + (along * sin + down * cos) / stage.height, 0, 1),
  }
}

/** Makes an image larger or smaller around its middle, by one of its corners. */
export function scaleLayerCorner(
  layer: FreeformLayer,
  corner: Corner,
  drag: Drag,
  stage: Size,
  natural: Size,
): FreeformLayer {
  if (stage.width <= 0) return layer
  const { lx, ly } = toLayerAxes(layer, drag.dx, drag.dy)
  const outX = corner.endsWith('left') ? -lx : lx
  const outY = corner.startsWith('top') ? -ly : ly
  const widened = (width: number) => ({ ...layer, width: clamp(width, NARROWEST, 1) })
  if (isEmpty(natural) || layer.round) return widened(layer.width + (2 * outX) / stage.width)
  const { visibleW, visibleH } = imageLayerSize(layer, stage, natural)
  const diagonal = Math.hypot(visibleW, visibleH)
  const way = (outX * visibleW + outY * visibleH) / diagonal
  return widened(layer.width * Math.max(0, 1 + (2 * way) / diagonal))
}

/**
 * Makes a layer wider by its right edge, or higher by its lower one. Its middle stays, but for a text
 * that begins at the left: that goes on beginning there.
 */
function resizeLayer(layer: FreeformLayer, edge: Edge, drag: Drag, stage: Size): FreeformLayer {
  const { lx, ly } = toLayerAxes(layer, drag.dx, drag.dy)
  if (edge === 'bottom') {
    return { ...layer, height: clamp(layer.height + (2 * ly) / stage.height, LOWEST, 1) }
  }
  const keepsStart = layer.kind === 'text' && layer.align === 'left'
  const growth = (keepsStart ? lx : 2 * lx) / stage.width
  const width = clamp(layer.width + growth, NARROWEST, 1)
  const shift = keepsStart ? ((width - layer.width) * stage.width) / 2 : 0
  return { ...moveAlongSides(layer, shift, 0, stage), width }
}

/** What a layer can be changed by on the stage. */
export type Grip = Edge | Corner

const EDGES: Edge[] = ['left', 'right', 'top', 'bottom']
const CORNERS: Corner[] = ['top-left', 'top-right', 'bottom-left', 'bottom-right']
const isCorner = (grip: Grip): grip is Corner => grip.includes('-')

export function gripsOf({ kind, round, around }: FreeformLayer): Grip[] {
  if (around) return around.beside === null ? ['right'] : []
  if (kind === 'text') return ['right']
  if (kind === 'box') return ['right', 'bottom']
  return round ? CORNERS : [...EDGES, ...CORNERS]
}

/** An image gets another size by its corners and is cut by its edges; `natural` is its own size. */
export function dragGrip(
  layer: FreeformLayer,
  grip: Grip,
  drag: Drag,
  stage: Size,
  natural: Size,
): FreeformLayer {
  if (isCorner(grip)) return scaleLayerCorner(layer, grip, drag, stage, natural)
  return layer.kind === 'image'
    ? cropLayerEdge(layer, grip, drag, stage, natural)
    : resizeLayer(layer, grip, drag, stage)
}

/** Moves layers together; none of them leaves the frame. */
export function moveLayers(layers: FreeformLayer[], ids: string[], drag: Drag, stage: Size) {
  const moved = layers.filter(({ id }) => ids.includes(id))
  const within = (way: number, places: number[]) =>
    clamp(way, -Math.min(...places), 1 - Math.max(...places))
  const byX = within(
    drag.dx / stage.width,
    moved.map(({ x }) => x),
  )
  const byY = within(
    drag.dy / stage.height,
    moved.map(({ y }) => y),
  )
  return layers.map((layer) =>
    moved.includes(layer) ? { ...layer, x: layer.x + byX, y: layer.y + byY } : layer,
  )
}
