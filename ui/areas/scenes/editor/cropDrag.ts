import type { CropRect } from '../../../../common/media'
import { MIN_CROP_FRACTION } from '../../../../common/scenes/crop'
import type { LookEdits } from '../../../../common/scenes/edits'

export interface Point {
  x: number
  y: number
}

/** As every crop, in fractions of the frame before it is turned and mirrored. */
export const FULL_FRAME: CropRect = { x: 0, y: 0, width: 1, height: 1 }

/** Where a handle sits on the crop, in fractions of it. It moves the sides on which it lies. */
export type CropHandle = { x: 0 | 0.5 | 1; y: 0 | 0.5 | 1 }

/** With a fixed form these are all. */
export const CROP_CORNER_HANDLES: CropHandle[] = [
  { x: 0, y: 0 },
  { x: 1, y: 0 },
  { x: 1, y: 1 },
  { x: 0, y: 1 },
]

export const CROP_ALL_HANDLES: CropHandle[] = [
  ...CROP_CORNER_HANDLES,
  { x: 0.5, y: 0 },
  { x: 1, y: 0.5 },
  { x: 0.5, y: 1 },
  { x: 0, y: 0.5 },
]

const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)

/**
 * Where a point of the window lies on the picture, in fractions of it. `bounds` is the room that the
 * picture takes in the window, turned and then mirrored.
 */
export function stageToLocal(
  bounds: Pick<DOMRect, 'x' | 'y' | 'width' | 'height'>,
  { rotate, flipH, flipV }: Pick<LookEdits, 'rotate' | 'flipH' | 'flipV'>,
  at: Point,
): Point {
  const across = ((at.x - bounds.x) / bounds.width - 0.5) * (flipH ? -1 : 1)
  const down = ((at.y - bounds.y) / bounds.height - 0.5) * (flipV ? -1 : 1)
  const [x, y] = {
    0: [across, down],
    90: [down, -across],
    180: [-across, -down],
    270: [-down, across],
  }[rotate] as [number, number]
  return { x: x + 0.5, y: y + 0.5 }
}

/** Moves the crop as far as from one point of the frame to another. */
export const moveCrop = (crop: CropRect, from: Point, to: Point): CropRect => ({
  ...crop,
  x: clamp(crop.x + to.x - from.x, 0, 1 - crop.width),
  y: clamp(crop.y + to.y - from.y, 0, 1 - crop.height),
})

export function resizeCropFree(crop: CropRect, handle: CropHandle, to: Point): CropRect {
  const [left, right] = moveSide(handle.x, crop.x, crop.x + crop.width, to.x)
  const [top, bottom] = moveSide(handle.y, crop.y, crop.y + crop.height, to.y)
  return { x: left, y: top, width: right - left, height: bottom - top }
}

function moveSide(side: CropHandle['x'], start: number, end: number, to: number): [number, number] {
  if (side === 0) return [clamp(to, 0, end - MIN_CROP_FRACTION), end]
  if (side === 1) return [start, clamp(to, start + MIN_CROP_FRACTION, 1)]
  return [start, end]
}

/** Keeps the crop `aspect` times as wide as high, and the corner opposite the handle where it is. */
export function resizeCropLocked(
  crop: CropRect,
  handle: CropHandle,
  to: Point,
  aspect: number,
): CropRect {
  const fixed = {
    x: crop.x + (1 - handle.x) * crop.width,
    y: crop.y + (1 - handle.y) * crop.height,
  }
  const wanted = handle.x === 0 ? fixed.x - to.x : to.x - fixed.x
  const room = {
    width: handle.x === 0 ? fixed.x : 1 - fixed.x,
    height: handle.y === 0 ? fixed.y : 1 - fixed.y,
  }
  const smallest = MIN_CROP_FRACTION * Math.max(1, aspect)
  const width = clamp(wanted, smallest, Math.min(room.width, room.height * aspect))
  const height = width / aspect
  return {
    x: fixed.x - (1 - handle.x) * width,
    y: fixed.y - (1 - handle.y) * height,
    width,
    height,
  }
}
