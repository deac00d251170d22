/*
 * Adds a text, shape or emoji to a document as a new clip. The time span is settled first, since
 * the lane is picked by it; the command is then reduced to content, offset and rotation, from
 * which the clip is made and put last in the list. The lanes that come with the pick go into the
 * document together with the clip.
 */
import type { EditorClip } from '../../../../../common/editor'
import type { EditorDocument } from '../../document/editorDocument'
import { makeOverlayClip, OVERLAY_SEC, spanAtPlayhead } from '../../document/overlays'
import { pickOverlayLane } from '../../document/tracks'
import { SHAPE_PRESETS } from '../../presets/shapes'
import { emojiText } from '../../presets/texts'
import type { AiCommand } from './aiCommands'
import { withTextStyle } from './clipFields'
import { DEFAULT_ANIMATION_SEC } from './limits'
import { NAMED_TEXTS } from './presets'

type OverlayCommand = AiCommand<'addText' | 'addShape' | 'addEmoji'>

interface Overlay {
  own: Pick<EditorClip, 'text' | 'shape'>
  offsetY?: number
  rotation?: number
}

/** Where nothing else is said, a text or a shape begins at the playhead. */
export function addOverlay(
  document: EditorDocument,
  command: OverlayCommand,
  playheadSec: number,
): EditorDocument {
  const { atSec, durationSec = OVERLAY_SEC, animation } = command
  const span =
    atSec === undefined
      ? spanAtPlayhead(document, playheadSec, durationSec)
      : { startSec: atSec, durationSec }
  const { tracks, trackId } = pickOverlayLane(document, span)
  const { own, offsetY, rotation = 0 } = overlayOf(command)
  // Null stays null here, and spreading it below adds no key.
  const transition = animation && { kind: animation, durationSec: DEFAULT_ANIMATION_SEC }
  const clip = makeOverlayClip(
    { ...span, trackId, ...own, ...(transition && { transition }) },
    offsetY,
  )
  const placed = { ...clip, transform: { ...clip.transform, rotation } }
  return { ...document, tracks, clips: [...document.clips, placed] }
}

function overlayOf(command: OverlayCommand): Overlay {
  if (command.op === 'addText') {
    const { content, preset, style } = command
    // The preset's offset holds unless the style has one; 0 counts as one.
    const { text, offsetY } = NAMED_TEXTS[preset]
    return {
      own: { text: withTextStyle({ ...text, content }, style) },
      offsetY: style.offsetY ?? offsetY,
    }
  }
  if (command.op === 'addEmoji') {
    const { emoji, sizePx, offsetY } = command
    const text = emojiText(emoji)
    return { own: { text: { ...text, fontSize: sizePx ?? text.fontSize } }, offsetY }
  }
  // The radius has another name in the shape, and rotation and offset belong to the transform;
  // what remains can be laid over the preset as it is.
  const { radius, rotation, offsetY, ...style } = command.style
  const preset = SHAPE_PRESETS.find(({ kind }) => kind === command.kind)
  // Can't happen after the check, because the allowed kinds come from the same presets.
  if (!preset) throw new Error(`There is no shape ${command.kind}`)
  const shape = { ...preset, ...style, cornerRadius: radius ?? preset.cornerRadius }
  return { own: { shape }, offsetY, rotation }
}
