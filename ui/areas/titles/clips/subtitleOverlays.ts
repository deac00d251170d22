import { DESIGN_CANVAS } from '../../../../common/editor'
import type { SubtitleOverlay } from '../../../../common/titles'
import { renderTextSpritePng } from '../../../timeline/text/textPictures'
import type { TitleConfig } from '../work/titleTemplates'
import { placeOfClip } from './placeOfClip'
import { isClipVisible, type TextClip, textSpecOf } from './textClip'

/** The pictures of all texts in time, for the host to lay over their video. */
export async function buildSubtitleOverlays(
  clips: TextClip[],
  config: TitleConfig,
): Promise<SubtitleOverlay[]> {
  const overlays: SubtitleOverlay[] = []
  // One after the other, for hours of them wouldn't fit into the memory at once.
  for (const clip of clips.filter(isClipVisible)) {
    const sprite = await renderTextSpritePng(textSpecOf(clip))
    if (!sprite) continue
    const place = placeOfClip(clip, config)
    overlays.push({
      png_b64: sprite.png,
      x: Math.round(DESIGN_CANVAS.width / 2 + place.x - sprite.width / 2),
      y: Math.round(DESIGN_CANVAS.height / 2 + place.y - sprite.height / 2),
      start_sec: clip.startSec,
      end_sec: clip.endSec,
    })
  }
  return overlays
}
