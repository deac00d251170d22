import {
  type ClipTransform,
  DESIGN_CANVAS,
  LONGEST_CLIP_TEXT,
  type TextSpec,
} from '../../../common/editor'
import { withWholeLetters } from './videoFont'

// Texts are drawn in the size of the design, on screens and for videos alike. All lengths follow from
// the size of their letters.

export const TEXT_MAX_WIDTH = 0.86 * DESIGN_CANVAS.width
/** Above are the tabs of the apps that show the video, below are the account's name and the caption. */
export const FREE_FOR_TEXT = { top: 180, bottom: 1560 }
const TEXT_LINE_HEIGHT_RATIO = 1.28
const TEXT_BOX_PAD_RATIO = 0.32
const TEXT_BOX_RADIUS_RATIO = 0.18
const TEXT_STROKE_RATIO = 0.14

/** A text to draw. */
export interface DrawnText extends TextSpec {
  /** Of its lines, where that is not the usual one. */
  maxWidth?: number
}

export type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

export interface TextLayout {
  lines: { text: string; width: number }[]
  /** Of the widest line. */
  width: number
  /** Smaller than that of the text where a word would be too long. */
  fontSize: number
  lineHeight: number
  height: number
}

/** A word in its place, from the middle of the text. */
export interface WordBox {
  text: string
  /** Its left edge. */
  x: number
  /** The middle of its line. */
  y: number
  width: number
  height: number
  fontSize: number
}

/** The word that is being spoken. */
export interface KaraokeHighlight {
  index: number
  color: string
}

interface LetterLook {
  fontWeight: number
  fontSize: number
  fontFamily: string
}

/** As a canvas takes it. */
export const textFont = ({ fontWeight, fontSize, fontFamily }: LetterLook) =>
  `${fontWeight} ${fontSize}px ${fontFamily}`

/** How much room the outline needs on each side of a picture; half of it would do. */
export const outlineOf = ({ fontSize }: Pick<TextSpec, 'fontSize'>) =>
  Math.ceil(fontSize * TEXT_STROKE_RATIO)

/** A canvas that nobody sees. */
export function contextOf(width: number, height: number) {
  const context = new OffscreenCanvas(width, height).getContext('2d')
  if (!context) throw new Error(`There is no canvas of ${width}×${height} pixels`)
  return context
}

let measuring: Context | undefined
export const measuringContext = (): Context => {
  measuring ??= contextOf(1, 1)
  return measuring
}

const wordsOf = (text: string) => text.split(/\s+/).filter((word) => word !== '')

export function layoutTextSpec(context: Context, spec: DrawnText): TextLayout {
  const { maxWidth = TEXT_MAX_WIDTH } = spec
  const content = withWholeLetters(spec.content.slice(0, LONGEST_CLIP_TEXT))
  const widthOf = (text: string) => context.measureText(text).width
  context.font = textFont(spec)
  const longestWord = Math.max(0, ...wordsOf(content).map(widthOf))
  const fontSize = spec.fontSize * Math.min(1, maxWidth / longestWord)
  context.font = textFont({ ...spec, fontSize })
  const lines = content
    .split('\n')
    .flatMap((paragraph) => wrapParagraph(paragraph, (text) => widthOf(text) <= maxWidth))
    .map((text) => ({ text, width: widthOf(text) }))
  const lineHeight = fontSize * TEXT_LINE_HEIGHT_RATIO
  return {
    lines,
    width: Math.max(...lines.map(({ width }) => width)),
    fontSize,
    lineHeight,
    height: lineHeight * lines.length,
  }
}

/** Words are never broken. */
function wrapParagraph(paragraph: string, fits: (line: string) => boolean): string[] {
  const [first = '', ...others] = wordsOf(paragraph)
  const lines = [first]
  for (const word of others) {
    const longer = `${lines.at(-1)} ${word}`
    if (fits(longer)) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  return lines
}

/** The size of a picture that holds the text with its boxes and its outline; null for a blank one. */
export function measureTextSpec(spec: DrawnText) {
  const layout = layoutTextSpec(measuringContext(), spec)
  if (layout.width === 0) return null
  const stroke = outlineOf(layout)
  const beside = Math.ceil(layout.fontSize * TEXT_BOX_PAD_RATIO) + stroke
  return {
    layout,
    width: Math.ceil(layout.width) + 2 * beside,
    height: Math.ceil(layout.height) + 2 * stroke,
  }
}

const middleOf = ({ lineHeight, height }: TextLayout, line: number) =>
  lineHeight * (line + 0.5) - height / 2

function lineLeftX({ align }: TextSpec, layout: TextLayout, lineWidth: number) {
  if (align === 'center') return -lineWidth / 2
  return align === 'left' ? -layout.width / 2 : layout.width / 2 - lineWidth
}

/** Draws the text around the origin: first all boxes, then all outlines, then all letters. */
export function drawTextLayout(context: Context, spec: TextSpec, layout: TextLayout): void {
  const { align } = spec
  const { fontSize } = layout
  const lines = layout.lines.flatMap((line, index) =>
    line.width > 0 ? { ...line, y: middleOf(layout, index) } : [],
  )
  if (spec.background) {
    const pad = fontSize * TEXT_BOX_PAD_RATIO
    context.fillStyle = spec.background
    for (const { width, y } of lines) {
      const left = lineLeftX(spec, layout, width) - pad
      const top = y - layout.lineHeight / 2
      context.beginPath()
      const radius = fontSize * TEXT_BOX_RADIUS_RATIO
      context.roundRect(left, top, width + 2 * pad, layout.lineHeight, radius)
      context.fill()
    }
  }
  const anchor = { left: -layout.width / 2, center: 0, right: layout.width / 2 }[align]
  const places = lines.map(({ text, y }) => ({ text, x: anchor, y }))
  drawLetters(context, { ...spec, fontSize }, places, { align, color: spec.color })
}

function drawLetters(
  context: Context,
  spec: TextSpec,
  places: { text: string; x: number; y: number }[],
  { align, color }: { align: CanvasTextAlign; color: string },
) {
  context.font = textFont(spec)
  context.textBaseline = 'middle'
  context.textAlign = align
  if (spec.stroke) {
    context.lineJoin = 'round'
    context.lineWidth = spec.fontSize * TEXT_STROKE_RATIO
    context.strokeStyle = spec.stroke
    for (const { text, x, y } of places) context.strokeText(text, x, y)
  }
  context.fillStyle = color
  for (const { text, x, y } of places) context.fillText(text, x, y)
}

/** All words of a text, in the order in which they are read. */
export function karaokeWordBoxes(context: Context, spec: TextSpec, layout: TextLayout): WordBox[] {
  const { fontSize } = layout
  context.font = textFont({ ...spec, fontSize })
  const space = context.measureText(' ').width
  return layout.lines.flatMap((line, index) => {
    let x = lineLeftX(spec, layout, line.width)
    return wordsOf(line.text).map((text) => {
      const { width } = context.measureText(text)
      const place = { x, y: middleOf(layout, index), width, height: layout.lineHeight }
      x += width + space
      return { text, fontSize, ...place }
    })
  })
}

export const drawHighlightedWord = (
  context: Context,
  spec: TextSpec,
  box: WordBox,
  color: string,
) => drawLetters(context, { ...spec, fontSize: box.fontSize }, [box], { align: 'left', color })

/** Draws a text in its place on a canvas that has the coordinates of the design. */
export function drawTextSpec(
  context: Context,
  spec: DrawnText,
  { x, y, rotation, scale }: ClipTransform,
  opacity = 1,
  highlight?: KaraokeHighlight,
): void {
  const drawInPlace = (draw: (target: Context) => void) =>
    drawWithAlpha(context, opacity, (target) => {
      target.save()
      target.translate(DESIGN_CANVAS.width / 2 + x, DESIGN_CANVAS.height / 2 + y)
      target.rotate((rotation * Math.PI) / 180)
      target.scale(scale, scale)
      draw(target)
      target.restore()
    })
  const layout = layoutTextSpec(measuringContext(), spec)
  drawInPlace((target) => drawTextLayout(target, spec, layout))
  const word = highlight && karaokeWordBoxes(measuringContext(), spec, layout)[highlight.index]
  // In videos it is a picture of its own, which lies over the text.
  if (word) drawInPlace((target) => drawHighlightedWord(target, spec, word, highlight.color))
}

let scratch: OffscreenCanvasRenderingContext2D | undefined

/**
 * Draws something translucent as one picture. Of parts that lie over each other, such as letters on
 * their outline, the lower ones would else shine through.
 */
export function drawWithAlpha(context: Context, alpha: number, draw: (target: Context) => void) {
  if (alpha >= 1) {
    draw(context)
    return
  }
  const { width, height } = DESIGN_CANVAS
  scratch ??= contextOf(width, height)
  scratch.clearRect(0, 0, width, height)
  draw(scratch)
  context.save()
  context.globalAlpha = Math.max(0, alpha)
  context.drawImage(scratch.canvas, 0, 0)
  context.restore()
}
