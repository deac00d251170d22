import { clampNumber, isObject } from '../../../../common/configValues'
import { DESIGN_CANVAS, type TextSpec } from '../../../../common/editor'
import { TEXT_MAX_WIDTH } from '../../../timeline/text/drawText'

/** How a text in time looks, and where on the video its middle is, from that of the frame. */
export interface TextLook
  extends Pick<TextSpec, 'fontSize' | 'fontWeight' | 'color' | 'align' | 'background' | 'stroke'> {
  x: number
  y: number
}

export const DEFAULT_CAPTION_LOOK: TextLook = {
  fontSize: 64,
  fontWeight: 700,
  color: '#ffffff',
  align: 'center',
  background: null,
  stroke: '#000000',
  x: 0,
  y: 250,
}

export const DEFAULT_TEXT_LOOK: TextLook = {
  ...DEFAULT_CAPTION_LOOK,
  fontSize: 88,
  fontWeight: 900,
  y: -480,
}

const USUAL_LOOKS = { caption: DEFAULT_CAPTION_LOOK, text: DEFAULT_TEXT_LOOK }

/** Whether nobody has moved it. */
export const isInUsualPlace = (lane: keyof typeof USUAL_LOOKS, { x, y }: TextLook) =>
  x === USUAL_LOOKS[lane].x && y === USUAL_LOOKS[lane].y

const styleOf = ({ x, y, ...style }: TextLook) => JSON.stringify(Object.entries(style).sort())

/** The look of captions with another design: what its maker has left as it was changes nothing. */
export function adoptLook(present: TextLook, chosen: TextLook): TextLook {
  const { x, y } = isInUsualPlace('caption', present) ? chosen : present
  const isStyled = styleOf(chosen) !== styleOf(DEFAULT_CAPTION_LOOK)
  return { ...(isStyled ? chosen : present), x, y }
}

const WEIGHTS = [500, 700, 900] as const
const ALIGNMENTS = ['left', 'center', 'right'] as const

const isColor = (value: unknown): value is string =>
  typeof value === 'string' && /^#[\da-f]{6}$/i.test(value)

/** Apps that show the video lay buttons over it, right of this and from here down, from its middle. */
const BUTTONS = { left: 360, top: -240 }
const NARROWEST = 600

/** How long the lines of a text are, so that no button hides them; undefined where there are none. */
export const maxWidthAt = ({ x, y }: Pick<TextLook, 'x' | 'y'>) =>
  y < BUTTONS.top ? undefined : clampNumber(2 * (BUTTONS.left - x), NARROWEST, TEXT_MAX_WIDTH, 0)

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
