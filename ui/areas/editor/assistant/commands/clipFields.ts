/*
 * Works out which fields of a single clip a command changes, without looking at the rest of the
 * timeline. Each entry gives just the fields to replace, and the caller lays them over the clip.
 * The text styling is shared with the making of new texts.
 */
import type { EditorClip, TextSpec } from '../../../../../common/editor'
import {
  cropToInsets,
  FULL_CROP,
  insetsToCrop,
  isFullCrop,
} from '../../../../../common/editor/crop'
import { pipPlacement } from '../../document/clipPlace'
import { withSpeed } from '../../document/cutClips'
import type { EditorAsset } from '../../document/editorDocument'
import type { AiCommand, AiOperation } from './aiCommands'
import { NAMED_CORNERS, NAMED_GRADES } from './presets'

type TextStyle = AiCommand<'addText'>['style']

/**
 * Null takes a box or stroke away, so those two are compared with undefined. The others can be
 * tested for truth, since a checked size or weight is never 0.
 */
export const withTextStyle = (text: TextSpec, style: TextStyle): TextSpec => ({
  ...text,
  ...(style.color && { color: style.color }),
  ...(style.sizePx && { fontSize: style.sizePx }),
  ...(style.weight && { fontWeight: style.weight }),
  ...(style.align && { align: style.align }),
  ...(style.box !== undefined && { background: style.box }),
  ...(style.stroke !== undefined && { stroke: style.stroke }),
})

type ChangeFields<Op extends AiOperation> = (
  clip: EditorClip,
  command: AiCommand<Op>,
  asset: EditorAsset | undefined,
) => Partial<EditorClip>

/**
 * The key has to be there with undefined; an empty object would leave the old value in place.
 */
const without = (field: keyof EditorClip) => (): Partial<EditorClip> => ({ [field]: undefined })

/** What becomes of a clip by itself, whatever else is on the timeline. */
export const FIELD_CHANGES = {
  motion: (_, { kind, intensity }) => ({ motion: { kind, intensity } }),
  color: (_, { preset }) => ({ color: NAMED_GRADES[preset] }),
  effect: (_, { kind, intensity }) => ({ fx: { kind, intensity } }),
  transition: (_, { kind, durationSec }) => ({ transition: { kind, durationSec } }),
  exit: (_, { kind, durationSec }) => ({ exit: { kind, durationSec } }),
  chroma: (_, { color, similarity, blend }) => ({ chroma: { color, similarity, blend } }),
  clearMotion: without('motion'),
  clearColor: without('color'),
  clearEffect: without('fx'),
  clearTransition: without('transition'),
  clearExit: without('exit'),
  clearChroma: without('chroma'),
  clearCrop: without('crop'),
  clearFreeze: without('freeze'),

  // `op` and `clipId` are taken out so that they don't end up in the transform; what the command
  // doesn't name keeps its value.
  transform: ({ transform }, { op, clipId, ...given }) => ({
    transform: { ...transform, ...given },
  }),
  fit: ({ transform }, { mode }) => ({ transform: { ...transform, fitMode: mode } }),
  crop({ crop = FULL_CROP }, { op, clipId, ...given }) {
    // With only left and top set to 0, right and bottom keep their insets. Where all four are 0
    // then, the clip loses its crop instead of carrying a full one.
    const next = insetsToCrop({ ...cropToInsets(crop), ...given })
    return { crop: isFullCrop(next) ? undefined : next }
  },
  pip: (clip, { corner }, asset) =>
    asset ? { transform: pipPlacement(clip, asset, NAMED_CORNERS[corner]) } : {},

  speed: (clip, { rate }) => withSpeed(clip, rate),
  fade: ({ durationSec }, { inSec, outSec }) => ({
    fadeInSec: Math.min(inSec, durationSec),
    fadeOutSec: Math.min(outSec, durationSec),
  }),
  move: (_, { startSec }) => ({ startSec }),
  // The freeze goes with either value of `on`, and false is stored as undefined.
  reverse: (_, { on }) => ({ freeze: undefined, reverse: on || undefined }),

  audioFx: (_, { denoise, enhance, duck }) => ({ audioFx: { denoise, enhance, duck } }),
  volume: (_, { level }) => ({ volume: level }),
  // The volume is left alone, so unmuting brings the old level back.
  mute: (_, { on }) => ({ silent: on }),

  setText({ text, transform }, { content, style }) {
    if (!text) return {}
    const { offsetY: y = transform.y } = style
    return {
      text: withTextStyle({ ...text, content: content ?? text.content }, style),
      transform: { ...transform, y },
    }
  },
} satisfies { [Op in AiOperation]?: ChangeFields<Op> }
