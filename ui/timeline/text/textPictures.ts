import { type ClipTransform, DESIGN_CANVAS } from '../../../common/editor'
import { toDataUrl } from '../../kit/toDataUrl'
import {
  contextOf,
  type DrawnText,
  drawHighlightedWord,
  drawTextLayout,
  drawTextSpec,
  karaokeWordBoxes,
  layoutTextSpec,
  measureTextSpec,
  measuringContext,
  outlineOf,
  textFont,
} from './drawText'
import { withWholeLetters } from './videoFont'

/** A transparent picture, whose middle is that of the text. */
export interface TextSprite {
  /** As base64. */
  png: string
  width: number
  height: number
}

export interface KaraokeWordSprite extends TextSprite {
  /** Where its middle lies, from that of the text. */
  centerX: number
  centerY: number
}

/**
 * Vietnamese letters have files of their own in the font, which is loaded for what is written only.
 * Where it can't be loaded, another font takes its place.
 */
export const loadTextFont = (spec: Parameters<typeof textFont>[0] & { content: string }) =>
  document.fonts.load(textFont(spec), withWholeLetters(spec.content)).catch(() => [])

/** Stacked accents, as in "Ẫ", rise so far above their line. */
const accentsOf = ({ fontSize }: { fontSize: number }) => Math.ceil(fontSize * 0.2)

/** The text with its boxes and its outline; null for a blank one. */
export async function renderTextSpritePng(spec: DrawnText): Promise<TextSprite | null> {
  await loadTextFont(spec)
  const size = measureTextSpec(spec)
  if (!size) return null
  const { width, layout } = size
  const height = size.height + 2 * accentsOf(layout)
  const context = contextOf(width, height)
  context.translate(width / 2, height / 2)
  drawTextLayout(context, spec, layout)
  return { png: await toPng(context), width, height }
}

/** One word of a text in another colour; null where the text has fewer words. */
export async function renderKaraokeWordPng(
  spec: DrawnText,
  index: number,
  color: string,
): Promise<KaraokeWordSprite | null> {
  await loadTextFont(spec)
  const measuring = measuringContext()
  const word = karaokeWordBoxes(measuring, spec, layoutTextSpec(measuring, spec))[index]
  if (!word) return null
  const outline = outlineOf(word)
  const width = Math.ceil(word.width) + 2 * outline
  const height = Math.ceil(word.height) + 2 * (outline + accentsOf(word))
  const context = contextOf(width, height)
  context.translate(outline - word.x, height / 2 - word.y)
  drawHighlightedWord(context, spec, word, color)
  const centerX = word.x + word.width / 2
  return { png: await toPng(context), centerX, centerY: word.y, width, height }
}

/** The whole frame with a text in its place, as base64. */
export async function renderTextFramePng(
  spec: DrawnText,
  transform: ClipTransform,
): Promise<string> {
  await loadTextFont(spec)
  const context = contextOf(DESIGN_CANVAS.width, DESIGN_CANVAS.height)
  drawTextSpec(context, spec, transform)
  return toPng(context)
}

/** What is drawn, as base64. */
export async function toPng({ canvas }: OffscreenCanvasRenderingContext2D) {
  const address = await toDataUrl(await canvas.convertToBlob())
  return address.slice(address.indexOf(',') + 1)
}
