import type { EditorClip } from '../../../../common/editor'
import { DESIGN_CANVAS } from '../../../../common/editor'
import { measureTextSpec } from '../../../timeline/text/drawText'
import { drawnSize } from '../document/clipPlace'
import { type EditorDocument, findAsset } from '../document/editorDocument'
import { shownIn } from '../document/shownClips'

/** Where a clip is seen on the canvas: its middle from that of the canvas, its size, and how it is turned. */
export interface ClipBox {
  x: number
  y: number
  width: number
  height: number
  rotation: number
}

/** A line is as thin as it is drawn, but can be pressed. */
const LEAST_HEIGHT = 60

function sizeOf(document: EditorDocument, clip: EditorClip) {
  const { scale } = clip.transform
  const asset = findAsset(document, clip.assetId)
  if (asset) return drawnSize(clip, asset)
  const { widthPx: width = 0, heightPx = 0 } = clip.shape ?? {}
  const overlay = clip.text ? measureTextSpec(clip.text) : { width, height: heightPx }
  if (!overlay) return { width: 0, height: 0 }
  return { width: overlay.width * scale, height: Math.max(LEAST_HEIGHT, overlay.height * scale) }
}

export function clipBox(document: EditorDocument, clip: EditorClip): ClipBox {
  const { x, y, rotation } = clip.transform
  return { x, y, rotation, ...sizeOf(document, clip) }
}

interface Point {
  x: number
  y: number
}

function isInside(box: ClipBox, point: Point) {
  const angle = (-box.rotation * Math.PI) / 180
  const [x, y] = [point.x - box.x, point.y - box.y]
  const across = x * Math.cos(angle) - y * Math.sin(angle)
  const down = x * Math.sin(angle) + y * Math.cos(angle)
  return Math.abs(across) <= box.width / 2 && Math.abs(down) <= box.height / 2
}

/** What the user sees at a point, which counts from the middle of the canvas. */
export const clipAt = (
  document: EditorDocument,
  frame: number,
  point: Point,
): EditorClip | undefined =>
  shownIn(document, frame).findLast((clip) => isInside(clipBox(document, clip), point))

/** As a style sheet places it on the canvas. */
export const placeOf = ({ x, y, width, height, rotation }: ClipBox) => ({
  left: `${50 + (100 * (x - width / 2)) / DESIGN_CANVAS.width}%`,
  top: `${50 + (100 * (y - height / 2)) / DESIGN_CANVAS.height}%`,
  width: `${(100 * width) / DESIGN_CANVAS.width}%`,
  height: `${(100 * height) / DESIGN_CANVAS.height}%`,
  rotate: `${rotation}deg`,
})
