import type { ClipAudioFx, EditorClip } from '../../../../common/editor'
import { frameAt } from '../../../../common/editor/frames'
import type { ColorGrade } from '../../../../common/editor/looks'
import type { ClipMotion } from '../../../../common/editor/motions'
import type { EditorAsset } from '../document/editorDocument'
import { COLOR_GRADE_PRESETS } from './colorGrades'

export const DEFAULT_AUDIO_FX: ClipAudioFx = { denoise: false, enhance: false, duck: false }

interface LookRecipe {
  color: ColorGrade
  motion?: ClipMotion
  audioFx: Partial<ClipAudioFx>
  fadeInSec: number
  fadeOutSec?: number
}

/** A whole look in one press, by the names that they have in the texts. */
export const LOOK_RECIPES = {
  viral: {
    color: COLOR_GRADE_PRESETS.presetPunch,
    motion: { kind: 'kenBurns', intensity: 0.45 },
    audioFx: { enhance: true },
    fadeInSec: 0.3,
  },
  cinematic: {
    color: { brightness: 1.06, contrast: 0.9, saturation: 0.85, warmth: 0.15 },
    motion: { kind: 'zoomIn', intensity: 0.3 },
    audioFx: { enhance: true },
    fadeInSec: 0.4,
    fadeOutSec: 0.4,
  },
  clean: {
    color: COLOR_GRADE_PRESETS.presetBright,
    audioFx: { denoise: true, enhance: true },
    fadeInSec: 0.2,
  },
} satisfies Record<string, LookRecipe>

/** Each kind of clip gets what it can have; what the recipe doesn't name stays. */
export function applyRecipe(
  clip: EditorClip,
  { color, motion, audioFx, fadeInSec, fadeOutSec }: LookRecipe,
  asset: EditorAsset | undefined,
): EditorClip {
  const isSeen = asset !== undefined && asset.kind !== 'audio'
  const isHeard = asset !== undefined && asset.kind !== 'image'
  const most = clip.durationSec
  // The first picture of a video stands for it wherever it is listed, so it must not be black.
  const isFirst = frameAt(clip.startSec) === 0
  return {
    ...clip,
    ...(isSeen && { color, ...(motion && { motion }) }),
    ...(isHeard && { audioFx: { ...DEFAULT_AUDIO_FX, ...audioFx } }),
    fadeInSec: isFirst ? 0 : Math.min(fadeInSec, most),
    ...(fadeOutSec !== undefined && { fadeOutSec: Math.min(fadeOutSec, most) }),
  }
}
