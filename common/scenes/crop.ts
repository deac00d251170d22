import { clamp } from '../arithmetic'
import type { CropRect } from '../media'
import type { PartEdits } from '../scenes'

export const CROP_PRESETS = ['original', '1:1', '16:9', '9:16', '4:3', '3:4', 'custom'] as const
export type CropPreset = (typeof CROP_PRESETS)[number]

export const CROP_PRESET_RATIOS: Partial<Record<CropPreset, number>> = {
  '1:1': 1,
  '16:9': 16 / 9,
  '9:16': 9 / 16,
  '4:3': 4 / 3,
  '3:4': 3 / 4,
}

export const MIN_CROP_FRACTION = 0.05
/** How much a form may differ from that of a preset and still be called by its name. */
const PRESET_MATCH_TOLERANCE = 0.01

type Frame = Pick<PartEdits, 'crop' | 'rotate'>

const isTurned = (rotate: PartEdits['rotate']) => rotate === 90 || rotate === 270

/** How wide a crop is to its height, both in fractions of the frame; null for a free one. */
export function cropFractionAspect(
  preset: CropPreset,
  width: number,
  height: number,
  rotate: PartEdits['rotate'],
): number | null {
  const ratio = CROP_PRESET_RATIOS[preset]
  if (!ratio || width === 0 || height === 0) return null
  return ((isTurned(rotate) ? 1 / ratio : ratio) * height) / width
}

/** The largest crop of this form in the middle of the frame; null where that is the whole frame. */
export function cropForPreset(
  preset: CropPreset,
  width: number,
  height: number,
  rotate: PartEdits['rotate'],
): CropRect | null {
  const aspect = cropFractionAspect(preset, width, height, rotate)
  if (aspect === null || (aspect > 0.99 && 1 / aspect > 0.99)) return null
  const size = { width: Math.min(1, aspect), height: Math.min(1, 1 / aspect) }
  return { x: (1 - size.width) / 2, y: (1 - size.height) / 2, ...size }
}

/** The form that the video has already. */
export function detectCropPreset(
  width: number,
  height: number,
  rotate: PartEdits['rotate'],
): CropPreset | null {
  const isAlike = (preset: CropPreset) => {
    const aspect = cropFractionAspect(preset, width, height, rotate)
    return aspect !== null && Math.abs(1 / aspect - 1) < PRESET_MATCH_TOLERANCE
  }
  return CROP_PRESETS.find(isAlike) ?? null
}

export interface PixelSize {
  width: number
  height: number
}

const turned = ({ width, height }: PixelSize, rotate: PartEdits['rotate']): PixelSize =>
  isTurned(rotate) ? { width: height, height: width } : { width, height }

/** A crop of this size, as it is once turned, around the middle of the present one. */
export function cropForPixelSize(
  { crop, rotate }: Frame,
  width: number,
  height: number,
  typed: PixelSize,
): CropRect | null {
  if (width === 0 || height === 0) return null
  const size = turned(typed, rotate)
  const { x, y, ...old } = crop ?? { x: 0, y: 0, width: 1, height: 1 }
  const newWidth = clamp(size.width / width, MIN_CROP_FRACTION, 1)
  const newHeight = clamp(size.height / height, MIN_CROP_FRACTION, 1)
  return {
    x: clamp(x + (old.width - newWidth) / 2, 0, 1 - newWidth),
    y: clamp(y + (old.height - newHeight) / 2, 0, 1 - newHeight),
    width: newWidth,
    height: newHeight,
  }
}

/** Fractions are not exact: 624 of 1080 pixels would else become 622. */
const TINY = 1e-6

/** Videos have even sides; 0 stands for a size that isn't known yet. */
const evenSize = (side: number) => (side > 0 ? Math.max(2, Math.floor(side / 2 + TINY) * 2) : 0)

/** The size of the picture once cropped and turned, as it is without a `height` of its own. */
export const croppedFrameSize = (
  { crop, rotate }: Frame,
  width: number,
  height: number,
): PixelSize =>
  turned(
    {
      width: evenSize(width * (crop?.width ?? 1)),
      height: evenSize(height * (crop?.height ?? 1)),
    },
    rotate,
  )

/** The size of the finished clip. */
export function outputSize(
  edits: Frame & Pick<PartEdits, 'height'>,
  width: number,
  height: number,
): PixelSize {
  const cropped = croppedFrameSize(edits, width, height)
  if (edits.height === null || cropped.height === 0) return cropped
  const newHeight = Math.max(2, Math.round(edits.height / 2) * 2)
  const newWidth = Math.round((cropped.width * newHeight) / cropped.height / 2) * 2
  return { width: Math.max(2, newWidth), height: newHeight }
}

/** The crop that another video gets with these edits: a form fits its own frame. */
export const applyAllCrop = (
  { width, height }: Partial<PixelSize>,
  { crop, cropPreset, rotate }: Frame & { cropPreset: CropPreset },
): CropRect | null =>
  CROP_PRESET_RATIOS[cropPreset] && width && height
    ? cropForPreset(cropPreset, width, height, rotate)
    : crop
