import { clamp } from '../arithmetic'
import type { CropRect } from '../media'

export const FULL_CROP: CropRect = { x: 0, y: 0, width: 1, height: 1 }

/** The least part that is left of a width or height. */
const LEAST = 0.01
const TOLERANCE = 0.0001

/** Whether a crop leaves all of the picture. */
export const isFullCrop = ({ x, y, width, height }: CropRect) =>
  Math.max(x, y, 1 - width, 1 - height) <= TOLERANCE

export function withinPicture(crop: CropRect): CropRect {
  const width = clamp(crop.width, LEAST, 1)
  const height = clamp(crop.height, LEAST, 1)
  return { width, height, x: clamp(crop.x, 0, 1 - width), y: clamp(crop.y, 0, 1 - height) }
}

/** How much a crop takes away on each side, as shares of the width and height. */
export interface CropInsets {
  left: number
  right: number
  top: number
  bottom: number
}

export const cropToInsets = ({ x, y, width, height }: CropRect): CropInsets => ({
  left: x,
  right: Math.max(0, 1 - x - width),
  top: y,
  bottom: Math.max(0, 1 - y - height),
})

/** The user can take away so much of a width or height. */
export const MOST_CROPPED = 0.9

export function insetsToCrop({ left, right, top, bottom }: CropInsets): CropRect {
  const x = clamp(left, 0, MOST_CROPPED)
  const y = clamp(top, 0, MOST_CROPPED)
  const width = 1 - x - clamp(right, 0, MOST_CROPPED - x)
  return { x, y, width, height: 1 - y - clamp(bottom, 0, MOST_CROPPED - y) }
}

/** The size of what a crop leaves. */
export const croppedSize = (width: number, height: number, crop = FULL_CROP) => ({
  width: width * crop.width,
  height: height * crop.height,
})

/** The middle of what a crop leaves, as shares of its width and height. */
export function middleOf(crop: CropRect, shareOfWidth: number, shareOfHeight: number): CropRect {
  const { x, y, width, height } = withinPicture(crop)
  return {
    x: x + (width * (1 - shareOfWidth)) / 2,
    y: y + (height * (1 - shareOfHeight)) / 2,
    width: width * shareOfWidth,
    height: height * shareOfHeight,
  }
}
