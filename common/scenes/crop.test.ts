/*
 * Checks how crops are worked out from presets and typed sizes, and what picture size they lead
 * to. Crops are fractions of the frame before it is turned, while typed and resulting sizes count
 * after turning, so several cases carry a rotation. One expected crop and a builder that fills in
 * default edits serve several tests.
 */
import { expect, test } from 'vitest'
import {
  applyAllCrop,
  type CropPreset,
  cropForPixelSize,
  cropForPreset,
  croppedFrameSize,
  detectCropPreset,
  outputSize,
} from './crop'
import { DEFAULT_SCENE_EDITS, type LookEdits } from './edits'

const edited = (edits: Partial<LookEdits>): LookEdits => ({ ...DEFAULT_SCENE_EDITS, ...edits })

/**
 * The 9:16 crop of 1920x1080: 1080 * 9 / 16 = 607.5 pixels, or 0.31640625 of the width, with half
 * the rest on either side.
 */
const UPRIGHT = { x: 0.341796875, y: 0, width: 0.31640625, height: 1 }

test.each<[CropPreset, LookEdits['rotate'], crop: object | null]>([
  ['9:16', 0, UPRIGHT],
  ['9:16', 90, null],
  ['16:9', 0, null],
  ['16:9', 270, UPRIGHT],
  ['1:1', 180, { x: 0.21875, y: 0, width: 0.5625, height: 1 }],
  ['custom', 0, null],
])('of a wide video, turned afterwards, %s at %d° takes the middle', (preset, rotate, crop) => {
  expect(cropForPreset(preset, 1920, 1080, rotate)).toEqual(crop)
})

test('knows the form that a video has already', () => {
  expect(detectCropPreset(1366, 768, 0)).toBe('16:9')
  expect(detectCropPreset(1080, 1920, 90)).toBe('16:9')
  // The ratio 1.43 is about 7% off 4:3, and the tolerance is 1%.
  expect(detectCropPreset(1000, 700, 0)).toBeNull()
  expect(detectCropPreset(0, 0, 0)).toBeNull()
})

test('other videos get the form of a crop, or a free one as it is', () => {
  const crop = { x: 0, y: 0, width: 0.5, height: 0.5 }
  const source = edited({ crop, cropPreset: '9:16' })
  expect(applyAllCrop({ width: 1920, height: 1080 }, source)).toEqual(UPRIGHT)
  expect(applyAllCrop({}, source)).toBe(crop)
  expect(applyAllCrop({ width: 1920, height: 1080 }, { ...source, cropPreset: 'custom' })).toBe(
    crop,
  )
})

// Sides are rounded down to even ones before scaling: 607.5 becomes 606, and 606 * 720 / 1080 =
// 404. From 2560x1440 the crop is 810 wide, which scales to 405 and is rounded up to 406.
test.each<[Partial<LookEdits>, width: number, height: number, size: string]>([
  [{ crop: UPRIGHT }, 1920, 1080, '606x1080'],
  [{ crop: UPRIGHT, height: 720 }, 1920, 1080, '404x720'],
  [{ crop: UPRIGHT, height: 720 }, 2560, 1440, '406x720'],
  [{ crop: UPRIGHT, rotate: 90 }, 1920, 1080, '1080x606'],
  [{}, 853, 479, '852x478'],
  [{ height: 720 }, 0, 0, '0x0'],
])('with %j a video of %dx%d becomes one of %s', (edits, width, height, size) => {
  const output = outputSize(edited(edits), width, height)
  expect(`${output.width}x${output.height}`).toBe(size)
})

test('a crop gets exactly the size that the user types, within the frame', () => {
  const crop = { x: 0.6, y: 0, width: 0.4, height: 0.4 }
  // 54 of 1080 is 0.05, the smallest fraction allowed, so no size in this loop is clamped.
  for (let side = 54; side <= 1080; side += 2) {
    const size = { width: side, height: 200 }
    for (const rotate of [0, 90] as const) {
      const typed = cropForPixelSize({ crop, rotate }, 1080, 1080, size)
      expect(croppedFrameSize({ crop: typed, rotate }, 1080, 1080)).toEqual(size)
    }
  }
  // Both sides are clamped, to 0.05 and 1. Keeping the middle at 0.8 gives x = 0.6 + (0.4 - 0.05)
  // / 2 = 0.775, while y would be -0.3 and is held at 0.
  const whole = cropForPixelSize({ crop, rotate: 0 }, 1000, 1000, { width: 1, height: 5000 })
  expect(whole).toEqual({ x: 0.775, y: 0, width: 0.05, height: 1 })
})
