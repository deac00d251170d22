import { type ClipTransform, DESIGN_CANVAS, type EditorClip } from '../../../../common/editor'
import { croppedSize } from '../../../../common/editor/crop'

interface Size {
  width: number
  height: number
}

/** How large the picture of a clip is on the canvas, before it moves. */
export function drawnSize({ crop, transform }: EditorClip, asset: Size): Size {
  const { width, height } = croppedSize(asset.width, asset.height, crop)
  const [across, down] = [DESIGN_CANVAS.width / width, DESIGN_CANVAS.height / height]
  const fit = transform.fitMode === 'cover' ? Math.max(across, down) : Math.min(across, down)
  return { width: width * fit * transform.scale, height: height * fit * transform.scale }
}

/** How far a clip reaches from the middle of the canvas to the left, right, top and bottom, if not turned. */
function reachOf(clip: EditorClip, asset: Size): number[] {
  const { x, y } = clip.transform
  const { width, height } = drawnSize(clip, asset)
  const [across, down] = [DESIGN_CANVAS.width / 2, DESIGN_CANVAS.height / 2]
  return [
    Math.min(across, width / 2 - x),
    Math.min(across, width / 2 + x),
    Math.min(down, height / 2 - y),
    Math.min(down, height / 2 + y),
  ]
}

/** Whether a clip in its place leaves nothing to see of another one below it, unless its file is transparent. */
export function hides(clip: EditorClip, asset: Size, other: EditorClip, otherAsset: Size): boolean {
  const { rotation, opacity } = clip.transform
  const isSolid = !clip.chroma && opacity >= 1 && rotation === 0 && other.transform.rotation === 0
  const reach = reachOf(clip, asset)
  return isSolid && reachOf(other, otherAsset).every((far, side) => far <= (reach[side] ?? 0) + 1)
}

/** Whether a clip leaves nothing to see of those below it, unless its file is transparent. */
export function coversCanvas(clip: EditorClip, asset: Size): boolean {
  const { x, y, rotation, opacity } = clip.transform
  const { width, height } = drawnSize(clip, asset)
  const isStill = !clip.motion && !clip.transition && !clip.exit && rotation === 0
  const isSolid = !clip.chroma && opacity >= 1 && clip.fadeInSec === 0 && clip.fadeOutSec === 0
  return (
    isStill &&
    isSolid &&
    width / 2 - Math.abs(x) >= DESIGN_CANVAS.width / 2 &&
    height / 2 - Math.abs(y) >= DESIGN_CANVAS.height / 2
  )
}

/** Towards which sides each corner lies. */
export const PIP_CORNERS = {
  pipTopLeft: { x: -1, y: -1 },
  pipTopRight: { x: 1, y: -1 },
  pipBottomLeft: { x: -1, y: 1 },
  pipBottomRight: { x: 1, y: 1 },
}

export type PipCorner = keyof typeof PIP_CORNERS

const PIP_SCALE = 0.32
const PIP_MARGIN_PX = 56

/** Small in a corner of the canvas, however the clip is turned. */
export function pipPlacement(clip: EditorClip, asset: Size, corner: PipCorner): ClipTransform {
  const transform = { ...clip.transform, scale: PIP_SCALE }
  const { width, height } = drawnSize({ ...clip, transform }, asset)
  const angle = (transform.rotation * Math.PI) / 180
  const [cos, sin] = [Math.abs(Math.cos(angle)), Math.abs(Math.sin(angle))]
  const aside = (room: number, size: number) => Math.max(0, (room - size) / 2 - PIP_MARGIN_PX)
  const side = PIP_CORNERS[corner]
  return {
    ...transform,
    x: side.x * aside(DESIGN_CANVAS.width, width * cos + height * sin),
    y: side.y * aside(DESIGN_CANVAS.height, width * sin + height * cos),
  }
}
