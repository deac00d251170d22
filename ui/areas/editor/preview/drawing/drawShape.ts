/*
 * Draws shapes as paths around the origin, once the canvas has been moved, turned and scaled to
 * the clip's place. Lines and arrows are stroked from left to right, other kinds are areas with an
 * optional fill and outline. The picture of a whole frame goes through the same drawShapeClip, on
 * a canvas of its own.
 */
import { clamp } from '../../../../../common/arithmetic'
import { type ClipTransform, DESIGN_CANVAS, type ShapeSpec } from '../../../../../common/editor'
import { type Context, contextOf, drawWithAlpha } from '../../../../timeline/text/drawText'
import { toPng } from '../../../../timeline/text/textPictures'

/** Draws a shape in its place on a canvas that has the coordinates of the design. */
export const drawShapeClip = (
  context: Context,
  shape: ShapeSpec,
  transform: ClipTransform,
  alpha = 1,
) =>
  drawWithAlpha(context, alpha, (target) => {
    target.save()
    target.translate(DESIGN_CANVAS.width / 2 + transform.x, DESIGN_CANVAS.height / 2 + transform.y)
    target.rotate((transform.rotation * Math.PI) / 180)
    target.scale(transform.scale, transform.scale)
    // The scale applies to strokes too: a width of 4 at a scale of 2 is drawn 8 wide.
    target.lineWidth = shape.strokeWidth
    if (shape.kind === 'line' || shape.kind === 'arrow') drawLine(target, shape)
    else drawArea(target, shape)
    target.restore()
  })

function drawArea(context: Context, shape: ShapeSpec) {
  const { kind, widthPx: width, heightPx: height, fill, stroke, strokeWidth } = shape
  context.beginPath()
  if (kind === 'rectangle') {
    // A negative radius would throw. At most it is half the shorter side, so 20 for 100 by 40.
    const radius = clamp(shape.cornerRadius, 0, Math.min(width, height) / 2)
    context.roundRect(-width / 2, -height / 2, width, height, radius)
  } else {
    // Half the size, but at least 1, so that a height of 0 still shows something.
    const [across, down] = [width, height].map((size) => Math.max(1, size / 2)) as [number, number]
    context.ellipse(0, 0, across, down, 0, 0, 2 * Math.PI)
  }
  if (fill) {
    context.fillStyle = fill
    context.fill()
  }
  // A canvas ignores a line width of 0 and keeps the one before, so such an outline has to be
  // skipped.
  if (stroke && strokeWidth > 0) {
    context.strokeStyle = stroke
    context.stroke()
  }
}

const SMALLEST_HEAD = 28

function drawLine(context: Context, { kind, widthPx, stroke, strokeWidth }: ShapeSpec) {
  const end = widthPx / 2
  // A stroke of 20 gets a head 48 long, one of 10 would get 24 and is raised to 28.
  const head = kind === 'arrow' ? Math.max(2.4 * strokeWidth, SMALLEST_HEAD) : 0
  context.strokeStyle = context.fillStyle = stroke ?? '#ffffff'
  context.lineCap = context.lineJoin = 'round'
  context.beginPath()
  context.moveTo(-end, 0)
  // Ends at the base of the head, which covers the round cap; drawn to the tip, the cap would
  // stick out beyond it.
  context.lineTo(end - head, 0)
  context.stroke()
  if (head === 0) return
  context.beginPath()
  context.moveTo(end, 0)
  context.lineTo(end - head, -0.7 * head)
  context.lineTo(end - head, 0.7 * head)
  context.fill()
}

/** The whole frame with a shape in its place, as base64. */
export function renderShapeFramePng(shape: ShapeSpec, transform: ClipTransform): Promise<string> {
  const context = contextOf(DESIGN_CANVAS.width, DESIGN_CANVAS.height)
  drawShapeClip(context, shape, transform)
  return toPng(context)
}
