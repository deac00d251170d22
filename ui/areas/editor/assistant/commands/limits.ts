/*
 * Sets the bounds that the command forms clamp numbers to; the shortest clip and the longest
 * overlay also count when clips are split or trimmed.
 */
import { DESIGN_CANVAS } from '../../../../../common/editor'
import { MOST_CROPPED } from '../../../../../common/editor/crop'
import { CLIP_MIN_SEC } from '../../document/cutClips'

/** Within these the assistant changes a video. */
export const EDITOR_LIMITS = {
  speedMin: 0.25,
  speedMax: 4,
  offsetX: DESIGN_CANVAS.width / 2,
  offsetY: DESIGN_CANVAS.height / 2,
  scaleMin: 0.1,
  scaleMax: 3,
  cropInset: MOST_CROPPED,
  textSizeMin: 24,
  textSizeMax: 260,
  emojiSizeMin: 48,
  emojiSizeMax: 600,
  shapeSizeMin: 40,
  shapeWidthMax: DESIGN_CANVAS.width,
  shapeHeightMax: DESIGN_CANVAS.height,
  strokeMax: 80,
  clipMinSec: CLIP_MIN_SEC,
  overlayMaxSec: 60,
  timelineMaxSec: 3600,
  transitionMinSec: 0.1,
  transitionMaxSec: 2,
  similarityMin: 0.02,
  similarityMax: 0.6,
  blendMin: 0,
  blendMax: 0.3,
}

/**
 * Used for a transition whose length is no number, and for the animation of a new overlay, whose
 * command has no field for it.
 */
export const DEFAULT_ANIMATION_SEC = 0.5
