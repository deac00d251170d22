import { NUMBERS } from '../../../../common/arithmetic'
import { DESIGN_CANVAS, type EditorClip } from '../../../../common/editor'
import { animationAt, fadeAt } from '../../../../common/editor/animations'
import { type FrameSpan, framesOf, pictureSecAt } from '../../../../common/editor/frames'
import { DEFAULT_FPS } from '../../../../common/media'
import { endOf } from './clipTimes'

/** Rounding errors are smaller, in frames. */
const NOTHING = 0.01

/** The frames in which a clip is in its place, and neither comes nor goes. */
export function framesInPlace(clip: EditorClip): FrameSpan {
  const { startSec, durationSec, fadeInSec, fadeOutSec, transition, exit } = clip
  const lengthOf = (fadeSec: number, animation = { durationSec: 0 }) =>
    Math.min(Math.max(fadeSec, animation.durationSec), durationSec)
  const [coming, going] = [lengthOf(fadeInSec, transition), lengthOf(fadeOutSec, exit)]
  let { first, end } = framesOf(clip)
  if (coming > 0) first = Math.ceil((startSec + coming) * DEFAULT_FPS - NOTHING)
  if (going > 0) end = Math.floor((endOf(clip) - going) * DEFAULT_FPS + NOTHING)
  if (first <= end) return { first, end }
  const middle = Math.round((first + end) / 2) // it is never there
  return { first: middle, end: middle }
}

/**
 * A clip that stands still, for some frames in which another one comes or goes above it: with the picture of one of its
 * frames, and in all else as it is at a second of the timeline.
 */
export function stillClip(
  { transition, exit, reverse, ...clip }: EditorClip,
  frame: number,
  atSec: number,
  { first, end }: FrameSpan,
): EditorClip {
  const shown = { ...clip, transition, exit }
  const sec = Math.min(Math.max(0, atSec - clip.startSec), clip.durationSec)
  const { dx, dy, scale } = animationAt(NUMBERS, shown, sec)
  const { x, y, opacity } = clip.transform
  const pictureSec = pictureSecAt({ ...clip, reverse }, frame)
  return {
    ...clip,
    id: `${clip.id} ${first}`,
    startSec: first / DEFAULT_FPS,
    durationSec: (end - first) / DEFAULT_FPS,
    transform: {
      ...clip.transform,
      x: x + dx * DESIGN_CANVAS.width,
      y: y + dy * DESIGN_CANVAS.height,
      scale: clip.transform.scale * scale,
      opacity: opacity * fadeAt(shown, sec),
    },
    fadeInSec: 0,
    fadeOutSec: 0,
    freeze: { sourceSec: Math.max(0, pictureSec - 0.5 / DEFAULT_FPS) },
    ...(clip.motion && {
      motion: { ...clip.motion, stopped: { sec, durationSec: clip.durationSec } },
    }),
  }
}
