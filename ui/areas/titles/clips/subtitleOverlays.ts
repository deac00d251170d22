import { DESIGN_CANVAS } from '../../../../common/editor'
import type { SubtitleOverlay } from '../../../../common/titles'
import { loadTextFont, renderTextSpritePng } from '../../../timeline/text/textPictures'
import type { TitleConfig } from '../work/titleTemplates'
import { placeClip } from './placeClip'
import { isClipVisible, type TextClip, textSpecOf } from './textClip'

/** The pictures of all texts in time, for the host to lay over their video with this title. */
export async function buildSubtitleOverlays(
  clips: TextClip[],
  title: TitleConfig,
): Promise<SubtitleOverlay[]> {
  const overlays: SubtitleOverlay[] = []
  // One after the other, for hours of them wouldn't fit into the memory at once.
  for (const clip of clips.filter(isClipVisible)) {
    await loadTextFont(textSpecOf(clip)) // else it would be measured with the letters of another one
    const placed = placeClip(clip, title, clips)
    const sprite = await renderTextSpritePng(textSpecOf(placed))
    if (!sprite) continue
    overlays.push({
      png_b64: sprite.png,
      x: Math.round(DESIGN_CANVAS.width / 2 + placed.look.x - sprite.width / 2),
      y: Math.round(DESIGN_CANVAS.height / 2 + placed.look.y - sprite.height / 2),
      start_sec: clip.startSec,
      end_sec: clip.endSec,
    })
  }
  return overlays
}
