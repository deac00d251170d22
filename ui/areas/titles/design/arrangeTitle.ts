import { DESIGN_CANVAS } from '../../../../common/editor'
import type { FreeformConfig, FreeformLayer } from '../../../../common/titles/freeformConfig'
import { measureText } from './measureText'

/** In pixels of the design. */
export interface Rect {
  left: number
  top: number
  right: number
  bottom: number
}

/**
 * A design as it is seen with these texts: long ones are made to fit into their room, and what goes with
 * texts lies around them.
 */
export function arrangeTitle(config: FreeformConfig): FreeformConfig {
  const fitted = config.layers.map(fitText)
  const placed = config.layers.map((layer, index) => inRoom(layer, fitted[index] ?? layer, fitted))
  const layers = placed.map((layer) => (layer.around ? surround(layer, placed) : layer))
  return { ...config, layers }
}

/** Smaller letters can't be read on a phone. */
const SMALLEST_FONT = 24
const STEP = 0.97

const isSeen = ({ kind, text }: FreeformLayer) => kind === 'text' && text.trim() !== ''

const hasRoom = ({ stands }: FreeformLayer) => stands === 'top' || stands === 'bottom'

/** Gives a text letters so small that its words stay whole and that it fits into its room. */
function fitText(layer: FreeformLayer): FreeformLayer {
  if (!isSeen(layer) || layer.stands === 'set') return layer
  const room = hasRoom(layer) ? heightOf(layer) : Number.POSITIVE_INFINITY
  let fitted = layer
  let size = measureText(layer)
  while (!size.isWhole || size.height > room) {
    const fontSize = fitted.fontSize * STEP
    if (fontSize < SMALLEST_FONT) break
    fitted = { ...fitted, fontSize, strokeWidth: fitted.strokeWidth * STEP }
    size = measureText(fitted)
  }
  return fitted.background ? withWidth(fitted, size.width + SLACK) : fitted
}

/** So that no line breaks elsewhere. */
const SLACK = 2

/** The colour behind a text reaches no further than its longest line. */
function withWidth(layer: FreeformLayer, pixels: number): FreeformLayer {
  const width = Math.min(layer.width, pixels / DESIGN_CANVAS.width)
  const side = { left: -1, center: 0, right: 1 }[layer.align]
  return { ...layer, width, x: layer.x + (side * (layer.width - width)) / 2 }
}

const heightOf = ({ height }: FreeformLayer) => height * DESIGN_CANVAS.height

/** Between two texts, in pixels of the design. */
const GAP = 18

/** Puts a text to the top or the bottom of its room, or next to the one that it makes room for. */
function inRoom(layer: FreeformLayer, fitted: FreeformLayer, all: FreeformLayer[]): FreeformLayer {
  if (!hasRoom(layer) || !isSeen(layer)) return fitted
  const neighbour = all.find((one) => one.id === layer.makesRoomFor && isSeen(one))
  const free = (heightOf(layer) - measureText(fitted).height) / 2
  const shift = (neighbour ? measureText(neighbour).height + GAP : 0) - free
  const way = (layer.stands === 'top' ? shift : -shift) / DESIGN_CANVAS.height
  return { ...fitted, stands: 'free', y: layer.y + way }
}

/** Where a layer lies that was arranged. */
export function areaOf(layer: FreeformLayer): Rect {
  const [x, y] = [layer.x * DESIGN_CANVAS.width, layer.y * DESIGN_CANVAS.height]
  const whole = layer.width * DESIGN_CANVAS.width
  const { width, height } =
    layer.kind === 'text' ? measureText(layer) : { width: whole, height: heightOf(layer) }
  const left = x - { left: whole, center: width, right: 2 * width - whole }[layer.align] / 2
  return { left, top: y - height / 2, right: left + width, bottom: y + height / 2 }
}

/** Lays what goes with texts around those of them that are seen. */
function surround(layer: FreeformLayer, layers: FreeformLayer[]): FreeformLayer {
  const texts = layers.filter((one) => isSeen(one) && layer.goesWith.includes(one.id)).map(areaOf)
  if (texts.length === 0 || !layer.around) return layer
  const { above, below, beside } = layer.around
  const { width, height } = DESIGN_CANVAS
  const top = Math.max(0, Math.min(...texts.map((text) => text.top)) - above)
  const bottom = Math.min(height, Math.max(...texts.map((text) => text.bottom)) + below)
  const tall = { ...layer, y: (top + bottom) / 2 / height, height: (bottom - top) / height }
  if (beside === null) return tall
  const left = Math.min(...texts.map((text) => text.left)) - beside
  const right = Math.max(...texts.map((text) => text.right)) + beside
  return { ...tall, x: (left + right) / 2 / width, width: (right - left) / width }
}

/** What the user moves with these layers: a paper with all that is on it stays together. */
export function withTheirPapers(layers: FreeformLayer[], ids: string[]): string[] {
  const groups = layers
    .filter(({ around }) => around)
    .map((paper) =>
      layers
        .filter(
          ({ id, goesWith }) =>
            id === paper.id ||
            paper.goesWith.includes(id) ||
            goesWith.some((text) => paper.goesWith.includes(text)),
        )
        .map(({ id }) => id),
    )
  return [
    ...new Set([...ids, ...groups.filter((group) => group.some((id) => ids.includes(id))).flat()]),
  ]
}
