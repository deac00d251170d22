/*
 * Estimates which strip of the frame a title that isn't freeform takes up, so that `placeClip` can
 * keep other texts out of it. The kind of title is told by a property its config has, and the
 * first match decides. Spans count design pixels down from the frame's top edge.
 */
import { DESIGN_CANVAS } from '../../../../common/editor'
import { mergeFreeformLayer } from '../../../../common/titles/freeformConfig'
import { tornLayout } from '../../../../common/titles/tornTitle'
import type { Rect } from '../design/arrangeTitle'
import { measureText } from '../design/measureText'
import type { TitlePosition } from '../templates/titlePosition'
import type { FixedConfig } from '../work/titleTemplates'

type Span = Pick<Rect, 'top' | 'bottom'>

const { width, height } = DESIGN_CANVAS

/** About how high a text is in these templates. */
const heightOf = (text: string, fontSize: number, room: number) =>
  measureText(mergeFreeformLayer({ text, fontSize, width: room / width, lineHeight: 1.3 }, 0))
    .height

/**
 * In a frame 1000 high, size 200 and margin 100 give 400 to 600 for the centre, which ignores the
 * margin, and 700 to 900 for the bottom.
 */
const spanAt = (position: TitlePosition, size: number, margin: number): Span => {
  const top = { top: margin, center: (height - size) / 2, bottom: height - margin - size }[position]
  return { top, bottom: top + size }
}

/** Where other texts would lie on those of a title; null where there are none. */
export function spanOfFixed(config: FixedConfig): Span | null {
  if ('boxDurationSec' in config) {
    const { boxBottom, boxHeight } = tornLayout(width, height)
    return { top: height - boxBottom - boxHeight, bottom: height }
  }
  if ('gradientHeightRatio' in config) {
    // A ratio of 0.5 begins the span at 0.6 of the height.
    return { top: height * (1 - 0.8 * config.gradientHeightRatio), bottom: height }
  }
  if ('scrimOpacity' in config) {
    const { title, subtitle } = config
    const size = heightOf(title.toUpperCase(), 111, 900) + heightOf(subtitle.toUpperCase(), 53, 900)
    return spanAt('center', size + 100, 0)
  }
  if ('headline' in config) {
    const size = heightOf(config.headline.toUpperCase(), 61, 870) + 160
    return spanAt(config.position, size, 115)
  }
  if ('comment' in config) {
    const { bubbleScale, textScale } = config
    // `textScale` changes the letters alone; `bubbleScale` also changes the room for lines and the
    // 130 pixels added.
    const font = 58 * bubbleScale * textScale
    const size = heightOf(config.comment, font, 620 * bubbleScale) + 130 * bubbleScale
    return spanAt(config.position, size, 192)
  }
  return null
}
