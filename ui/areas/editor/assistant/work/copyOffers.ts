import type { AiCopyKind } from '../../../../../common/assistant'
import { DESIGN_CANVAS } from '../../../../../common/editor'
import { FREE_FOR_TEXT, measureTextSpec } from '../../../../timeline/text/drawText'
import { loadTextFont } from '../../../../timeline/text/textPictures'
import { changeClip, type EditorDocument, primaryClip } from '../../document/editorDocument'
import { addText } from '../../document/overlays'
import { shownIn } from '../../document/shownClips'
import type { PlacedText } from '../../presets/texts'
import { frameOf } from '../../preview/frameOf'
import { captionText } from '../captionText'

/** The user wants one of their lines. */
const ALTERNATIVES: AiCopyKind[] = ['hook', 'ideas']

/** From that of subtitles down to the smallest that is read at a glance. */
const SIZES = [64, 56, 48]
/** A quarter of the picture: who sells something shows it. */
const MOST_HEIGHT = 480
/** From the middle of the picture. A longer text grows upwards. */
const LOWEST = FREE_FOR_TEXT.bottom - DESIGN_CANVAS.height / 2

/** Hashtags work below a post only. Lists may come with numbers. */
const onVideo = (written: string) =>
  written
    .replace(/(?:\s*#[\p{L}\p{M}\p{N}_]*\p{L}[\p{L}\p{M}\p{N}_]*)+\s*$/gmu, '')
    .replace(/^\s*(?:[-–•*]|\d+[.)])\s+/gm, '')
    .trim()

/** Null where it would fill too much of the picture, or be too small to be read. */
function fittingText(content: string): PlacedText | null {
  for (const fontSize of SIZES) {
    const { text, offsetY } = captionText(content)
    const spec = { ...text, fontSize }
    const size = measureTextSpec(spec)
    if (!size || size.layout.fontSize < (SIZES.at(-1) ?? 0)) return null
    if (size.height <= MOST_HEIGHT) {
      return { text: spec, offsetY: Math.min(offsetY, LOWEST - Math.ceil(size.height / 2)) }
    }
  }
  return null
}

/** What of a text can go into the video as it is: all of it, or any of its alternatives. */
export async function offersOf(kind: AiCopyKind, written: string): Promise<PlacedText[]> {
  const content = onVideo(written)
  const texts = ALTERNATIVES.includes(kind) ? content.split(/\s*\n\s*/) : [content]
  await loadTextFont(captionText(content).text)
  return texts.flatMap((text) => fittingText(text) ?? [])
}

/** Puts one of the offers into the video. Whoever tries another one there doesn't want both. */
export function takeOffer(
  document: EditorDocument,
  sec: number,
  { text, offsetY }: PlacedText,
  offers: PlacedText[],
): EditorDocument {
  const { content, fontSize } = text
  const last = primaryClip(document)
  const isThere = last && shownIn(document, frameOf(document, sec)).includes(last)
  if (!isThere || !offers.some((offer) => offer.text.content === last.text?.content)) {
    return addText(document, sec, text, offsetY)
  }
  return changeClip(document, last.id, (clip) => ({
    ...clip,
    text: { ...(clip.text ?? text), content, fontSize },
  }))
}
