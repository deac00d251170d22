import { clampNumber, isObject } from '../../../../common/configValues'
import { DESIGN_CANVAS, type TextSpec } from '../../../../common/editor'

/** How a text in time looks, and where on the video its middle is, from that of the frame. */
export interface TextLook
  extends Pick<TextSpec, 'fontSize' | 'fontWeight' | 'color' | 'align' | 'background' | 'stroke'> {
  x: number
  y: number
}

export const DEFAULT_CAPTION_LOOK: TextLook = {
  ...{ fontSize: 64, fontWeight: 700, color: '#ffffff', align: 'center' },
  ...{ background: null, stroke: '#000000', x: 0, y: 250 },
}

export const DEFAULT_TEXT_LOOK: TextLook = {
  ...DEFAULT_CAPTION_LOOK,
  ...{ fontSize: 88, fontWeight: 900, y: -480 },
}

const WEIGHTS = [500, 700, 900] as const
const ALIGNMENTS = ['left', 'center', 'right'] as const

const isColor = (value: unknown): value is string =>
  typeof value === 'string' && /^#[\da-f]{6}$/i.test(value)

/** The middle of a text never leaves the frame. */
export const placeOnVideo = (x: unknown, y: unknown, usual = DEFAULT_CAPTION_LOOK) => ({
  x: clampNumber(x, -DESIGN_CANVAS.width / 2, DESIGN_CANVAS.width / 2, usual.x),
  y: clampNumber(y, -DESIGN_CANVAS.height / 2, DESIGN_CANVAS.height / 2, usual.y),
})

/** Completes and corrects what was stored; earlier versions called `y` "offsetY". */
export function normalizeTextLook(value: unknown, usual = DEFAULT_CAPTION_LOOK): TextLook {
  const given = isObject(value) ? value : {}
  const colorOrNone = (key: 'background' | 'stroke') =>
    given[key] === null || isColor(given[key]) ? given[key] : usual[key]
  return {
    fontSize: clampNumber(given.fontSize, 24, 220, usual.fontSize),
    fontWeight: WEIGHTS.find((weight) => weight === given.fontWeight) ?? usual.fontWeight,
    color: isColor(given.color) ? given.color : usual.color,
    align: ALIGNMENTS.find((align) => align === given.align) ?? usual.align,
    background: colorOrNone('background'),
    stroke: colorOrNone('stroke'),
    ...placeOnVideo(given.x, given.y ?? given.offsetY, usual),
  }
}
