import { clamp } from '../../../common/arithmetic'
import type { CropRect } from '../../../common/media'
import { rounded } from '../../lib/media/filters'

/** The least part that is left of a width or height. */
const LEAST_CROP = 0.01

function withinPicture(crop: CropRect): CropRect {
  const width = clamp(crop.width, LEAST_CROP, 1)
  const height = clamp(crop.height, LEAST_CROP, 1)
  return { width, height, x: clamp(crop.x, 0, 1 - width), y: clamp(crop.y, 0, 1 - height) }
}

export const leavesAll = ({ width, height }: CropRect) => width >= 1 && height >= 1

export function cropFilter(crop: CropRect) {
  const { width, height, x, y } = withinPicture(crop)
  const [w, h, left, top] = [width, height, x, y].map((part) => rounded(part, 6))
  return `crop=iw*${w}:ih*${h}:iw*${left}:ih*${top}:exact=1`
}

const WHOLE: CropRect = { x: 0, y: 0, width: 1, height: 1 }

/** The middle of what a crop leaves, as shares of its width and height. */
export function middleOf(
  crop: CropRect | undefined,
  shareOfWidth: number,
  shareOfHeight: number,
): CropRect {
  const { width, height, x, y } = withinPicture(crop ?? WHOLE)
  return {
    x: x + (width * (1 - shareOfWidth)) / 2,
    y: y + (height * (1 - shareOfHeight)) / 2,
    width: width * shareOfWidth,
    height: height * shareOfHeight,
  }
}
