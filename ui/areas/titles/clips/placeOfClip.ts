import { DESIGN_CANVAS } from '../../../../common/editor'
import { layerTiming } from '../../../../common/titles/freeformConfig'
import { ownTextOf } from '../design/layerTexts'
import { isFreeform, type TitleConfig } from '../titleTemplates'
import type { TextClip } from './textClip'
import { DEFAULT_CAPTION_LOOK } from './textLook'

/** In pixels of the design. Closer than this, a title and a caption would lie on each other. */
const ROOM = 200

/**
 * Where the middle of a text is seen, from that of the frame. While a title stands where captions
 * usually are, these are in the middle, unless the user has moved them.
 */
export function placeOfClip(clip: TextClip, config: TitleConfig) {
  const { x, y } = clip.look
  const usual = DEFAULT_CAPTION_LOOK
  const isUsual = clip.lane === 'caption' && x === usual.x && y === usual.y
  const isTaken =
    isFreeform(config) &&
    config.layers.some((layer) => {
      const { from, to } = layerTiming(config, layer)
      const isSeen = from < clip.endSec && clip.startSec < to
      const isNear = Math.abs((layer.y - 0.5) * DESIGN_CANVAS.height - y) < ROOM
      return layer.kind === 'text' && isSeen && isNear && ownTextOf(config, layer).trim() !== ''
    })
  return { x, y: isUsual && isTaken ? 0 : y }
}
