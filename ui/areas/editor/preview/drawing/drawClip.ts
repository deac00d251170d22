/*
 * Draws a single clip as it looks at one moment. placeAt first works its animation and fade into
 * its place and opacity, for overlays and pictures alike. Overlays then go to the drawers of
 * shapes and texts, which place them on their own. Pictures get their looks first, and are then
 * moved, turned and scaled here, with the clip's motion on top of its animation.
 */
import { NUMBERS } from '../../../../../common/arithmetic'
import {
  type ClipTransform,
  DESIGN_CANVAS,
  type EditorClip,
  type SavedAsset,
} from '../../../../../common/editor'
import { animationAt, fadeAt } from '../../../../../common/editor/animations'
import { frameAt } from '../../../../../common/editor/frames'
import { isFootprintMotion, motionAt } from '../../../../../common/editor/motions'
import { type Context, drawTextSpec } from '../../../../timeline/text/drawText'
import { drawnSize } from '../../document/clipPlace'
import { litWordIndex } from '../../document/karaoke'
import { withLooks } from './clipLooks'
import { drawShapeClip } from './drawShape'
import { drawPart } from './layerCanvas'

// All of this is drawn on a canvas that has the coordinates of the design, so many seconds after the
// start of the clip.

/** Where a text or a shape is on its way, and how opaque. */
function placeAt(clip: EditorClip, sec: number): { transform: ClipTransform; alpha: number } {
  const { transform } = clip
  // The offsets are shares of the canvas, so a dx of 0.5 moves a clip by half its width.
  const { dx, dy, scale } = animationAt(NUMBERS, clip, sec)
  return {
    transform: {
      ...transform,
      x: transform.x + dx * DESIGN_CANVAS.width,
      y: transform.y + dy * DESIGN_CANVAS.height,
      scale: transform.scale * scale,
    },
    alpha: transform.opacity * fadeAt(clip, sec),
  }
}

/** Draws a text or a shape. */
export function drawOverlayClip(context: Context, clip: EditorClip, sec: number): void {
  const { transform, alpha } = placeAt(clip, sec)
  if (clip.shape) drawShapeClip(context, clip.shape, transform, alpha)
  if (!clip.text) return
  // The word is looked up by the frame of the video, so the start of the clip is added again.
  // Below zero no word is lit.
  const index = litWordIndex(clip, frameAt(clip.startSec + sec))
  const highlight = clip.karaoke && index >= 0 ? { index, color: clip.karaoke.color } : undefined
  drawTextSpec(context, clip.text, transform, alpha, highlight)
}

/** Draws the picture of a film or photo. */
export function drawMediaClip(
  context: Context,
  clip: EditorClip,
  asset: SavedAsset,
  picture: ImageBitmap,
  sec: number,
): void {
  const { transform, alpha } = placeAt(clip, sec)
  const frame = drawnSize({ ...clip, transform }, asset)
  // The size without the animation. Motion and looks go by it, so that the blur and its canvas
  // don't change size in each frame while a clip grows.
  const inPlace = drawnSize(clip, asset)
  const { scale, dx, dy } = motionAt(NUMBERS, clip, sec, inPlace)
  // Such a motion moves the picture within a frame that stays in place. Others take the whole
  // picture along, by an offset added before the turn and so along the axes of the canvas.
  const isInFrame = clip.motion && isFootprintMotion(clip.motion.kind)
  const shake = isInFrame ? { dx: 0, dy: 0 } : { dx, dy }
  const part = withLooks(clip, picture, inPlace.width, sec)

  context.save()
  context.globalAlpha = alpha
  context.translate(
    DESIGN_CANVAS.width / 2 + transform.x + shake.dx,
    DESIGN_CANVAS.height / 2 + transform.y + shake.dy,
  )
  context.rotate((transform.rotation * Math.PI) / 180)
  if (isInFrame) {
    context.beginPath()
    context.rect(-frame.width / 2, -frame.height / 2, frame.width, frame.height)
    context.clip()
    // Must follow the clipping, or the frame would move along. After the turn, it runs along the
    // sides of the frame.
    context.translate(dx, dy)
  }
  // Comes after the offsets, which would else be scaled as well.
  context.scale(scale, scale)
  drawPart(context, part, -frame.width / 2, -frame.height / 2, frame.width, frame.height)
  context.restore()
}
