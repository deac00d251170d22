import { DESIGN_CANVAS } from '../../../../common/editor'
import { layerTiming } from '../../../../common/titles/freeformConfig'
import { withoutSamples } from '../design/layerTexts'
import { isFreeform, type TitleConfig } from '../work/titleTemplates'
import type { TextClip } from './textClip'
import { DEFAULT_CAPTION_LOOK } from './textLook'

/** In pixels of the design. Closer than this, a title and a caption would lie on each other. */
const ROOM = 200

/**
 * Where the middle of a text is seen, from that of the frame. While a title stands where captions
 * usually are, these are in the middle if that is free, unless the user has moved them.
 */
export function placeOfClip(clip: TextClip, config: TitleConfig) {
  const { x, y } = clip.look
  const usual = DEFAULT_CAPTION_LOOK
  const isUsual = clip.lane === 'caption' && x === usual.x && y === usual.y
  if (!isUsual || !isFreeform(config)) return { x, y }
  const titles = withoutSamples(config).layers.filter((layer) => {
    const { from, to } = layerTiming(config, layer)
    const isSeen = from < clip.endSec && clip.startSec < to
    return layer.kind === 'text' && isSeen && layer.text.trim() !== ''
  })
  const isTaken = (middle: number) =>
    titles.some((layer) => Math.abs((layer.y - 0.5) * DESIGN_CANVAS.height - middle) < ROOM)
  return { x, y: isTaken(y) && !isTaken(0) ? 0 : y }
}
