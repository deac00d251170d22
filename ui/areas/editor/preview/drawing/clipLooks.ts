/*
 * Applies a clip's crop, colour key, colour filters, blur and painted effects to its picture
 * before it is placed. withLooks passes the part from step to step: the key is taken out at the
 * full size of the crop, then the edges are continued where there is a blur, then the filters are
 * applied while drawing at the final size, and paintOver comes last. Each step has a canvas of its
 * own, as it reads from that of the step before while it draws.
 */
import type { EditorClip } from '../../../../../common/editor'
import { applyChromaKey, type ChromaKey } from '../../../../../common/editor/chroma'
import { FULL_CROP } from '../../../../../common/editor/crop'
import {
  clipFilterText,
  isNeutralGrade,
  lookSteps,
  warmthMatrix,
} from '../../../../../common/editor/looks'
import { drawPart, makeLayerCanvas, type PicturePart } from './layerCanvas'
import { paintOver } from './paintOver'

/**
 * This one is read back with getImageData for each keyed picture, the other two are only drawn.
 */
const keyedCanvas = makeLayerCanvas({ willReadFrequently: true })
const widerCanvas = makeLayerCanvas()
const lookCanvas = makeLayerCanvas()

/** A picture that is blurred more is drawn smaller, which takes less time and looks the same. */
const ENOUGH_BLUR_PX = 3

/**
 * The part of its picture that a clip shows, with all its looks; `shownWidth` is how wide that is in the design.
 * The next call draws over it.
 */
export function withLooks(
  { crop = FULL_CROP, chroma, color, fx }: EditorClip,
  picture: ImageBitmap,
  shownWidth: number,
  sec: number,
): PicturePart {
  const part: PicturePart = {
    picture,
    x: crop.x * picture.width,
    y: crop.y * picture.height,
    width: crop.width * picture.width,
    height: crop.height * picture.height,
  }
  // Without looks the picture itself is handed on with its crop, and no canvas is touched.
  if (!chroma && !fx && (!color || isNeutralGrade(color))) return part
  const blur = lookSteps({ fx }).find(({ filter }) => filter === 'blur')?.amount ?? 0
  const blurPx = (blur * part.width) / shownWidth
  // Without a blur this divides by zero, and the infinite result leaves a size of 1. A blur of 12
  // on a part 1920 pixels wide, shown 960 wide, is 24 pixels: the size becomes 0.125, the canvas
  // 240 wide and the scale 0.25, which leaves a blur of 3 pixels.
  const size = Math.min(1, ENOUGH_BLUR_PX / blurPx)
  const [width, height] = [wholePixels(size * part.width), wholePixels(size * part.height)]
  const scale = width / shownWidth

  const keyed = chroma ? withoutColour(part, chroma) : part
  // A blur hardly reaches further than three times its amount. With the 12 and 0.25 from above,
  // the margin is 9 pixels.
  const margin = Math.ceil(3 * blur * scale)
  const source = margin > 0 ? withMargin(keyed, width, height, margin) : keyed
  const context = lookCanvas(width, height)
  context.save()
  if (color?.warmth) setWarmth(color.warmth)
  context.filter = clipFilterText({ color, fx }, scale)
  // The margin falls outside the canvas, so only the blur sees it: a source 258 wide begins at -9
  // and fills the 240.
  drawPart(context, source, -margin, -margin, width + 2 * margin, height + 2 * margin)
  context.restore()
  // Comes after the restore, or else the filters would change the painted effects too.
  paintOver(context, { fx }, scale, sec)
  return { picture: context.canvas, x: 0, y: 0, width, height }
}

/**
 * A canvas without width or height can't be drawn from or read, so a tiny part still gets one
 * pixel.
 */
const wholePixels = (length: number) => Math.max(1, Math.round(length))

function withoutColour(part: PicturePart, chroma: ChromaKey): PicturePart {
  const [width, height] = [wholePixels(part.width), wholePixels(part.height)]
  const context = keyedCanvas(width, height)
  drawPart(context, part, 0, 0, width, height)
  const pixels = context.getImageData(0, 0, width, height)
  applyChromaKey(pixels.data, chroma)
  // Replaces the pixels with their transparency, where drawing would blend them with the unkeyed
  // ones below.
  context.putImageData(pixels, 0, 0)
  return { picture: context.canvas, x: 0, y: 0, width, height }
}

/** Continues a picture beyond its edges, which would else get dark with a blur. */
function withMargin(part: PicturePart, width: number, height: number, margin: number): PicturePart {
  const whole = { x: 0, y: 0, width: width + 2 * margin, height: height + 2 * margin }
  const context = widerCanvas(whole.width, whole.height)
  // Along one axis: the first pixel stretched over the margin, the part itself, and the last pixel
  // stretched likewise. Columns crossed with rows give nine pieces, of which the corners are
  // single pixels.
  const stripes = (from: number, length: number, drawn: number) => [
    { from, length: 1, to: 0, drawn: margin },
    { from, length, to: margin, drawn },
    { from: from + length - 1, length: 1, to: margin + drawn, drawn: margin },
  ]
  for (const column of stripes(part.x, part.width, width)) {
    for (const row of stripes(part.y, part.height, height)) {
      const { from: x, length: partWidth } = column
      const { from: y, length: partHeight } = row
      const piece = { picture: part.picture, x, y, width: partWidth, height: partHeight }
      drawPart(context, piece, column.to, row.to, column.drawn, row.drawn)
    }
  }
  return { picture: context.canvas, ...whole }
}

let matrix: Element | null = null

/** Canvases have no filter for it, but take those of the document. */
function setWarmth(warmth: number) {
  if (!matrix) {
    document.body.insertAdjacentHTML(
      'beforeend',
      '<svg aria-hidden="true" width="0" height="0" style="position:absolute"><filter id="ve-warmth" color-interpolation-filters="sRGB"><feColorMatrix/></filter></svg>',
    )
    matrix = document.querySelector('#ve-warmth > feColorMatrix')
  }
  matrix?.setAttribute('values', warmthMatrix(warmth))
}
