/*
 * Checks the crop geometry without a browser layout: finding a pointer on a transformed picture,
 * moving a crop, and resizing it freely or with a fixed form. The pointer test goes there and
 * back, as a helper transforms a known point forwards and stageToLocal has to recover it. The
 * resize tables share one starting crop.
 */
import { expect, test } from 'vitest'
import type { CropRect } from '../../../../common/media'
import { cropFractionAspect } from '../../../../common/scenes/crop'
import {
  type CropHandle,
  moveCrop,
  type Point,
  resizeCropFree,
  resizeCropLocked,
  stageToLocal,
} from './cropDrag'

/**
 * Compares each side with a small tolerance, as sums such as 0.2 + 0.1 aren't exact in floating
 * point.
 */
const rect = (x: number, y: number, width: number, height: number): CropRect => ({
  x: expect.closeTo(x),
  y: expect.closeTo(y),
  width: expect.closeTo(width),
  height: expect.closeTo(height),
})

/** A picture of 200 x 100 around the point 500, 300 of the window, as the stage transforms it. */
function onStage({ x, y }: Point, rotate: number, flipH: boolean, flipV: boolean): Point {
  const angle = (rotate * Math.PI) / 180
  // Pixels from the centre, about which the picture turns: the point 0.1, 0.7 becomes -80, 20.
  const [across, down] = [(x - 0.5) * 200, (y - 0.5) * 100]
  const turned = {
    x: across * Math.cos(angle) - down * Math.sin(angle),
    y: across * Math.sin(angle) + down * Math.cos(angle),
  }
  // Mirroring comes after turning, in the order of the stage's transform; swapped, the two would
  // disagree at 90° and 270°.
  return { x: 500 + (flipH ? -turned.x : turned.x), y: 300 + (flipV ? -turned.y : turned.y) }
}

test.each([0, 90, 180, 270] as const)(
  'a pointer finds its place on a picture turned by %i°, mirrored or not',
  (rotate) => {
    const [width, height] = rotate % 180 === 0 ? [200, 100] : [100, 200]
    // At 90° the bounds start at 450, 200 and the point lands on 480, 220. That is -0.2, -0.4 from
    // the centre, which turns back into 0.1, 0.7.
    const bounds = { x: 500 - width / 2, y: 300 - height / 2, width, height }
    for (const flipH of [false, true]) {
      for (const flipV of [false, true]) {
        const at = onStage({ x: 0.1, y: 0.7 }, rotate, flipH, flipV)
        const found = stageToLocal(bounds, { rotate, flipH, flipV }, at)
        expect(found).toEqual({ x: expect.closeTo(0.1), y: expect.closeTo(0.7) })
      }
    }
  },
)

// The second move asks for x 1.9 and y -1.1; both stop at the frame, and the size stays.
test('a crop follows the pointer as far as the frame reaches', () => {
  const crop = { x: 0.2, y: 0.2, width: 0.5, height: 0.5 }
  expect(moveCrop(crop, { x: 0.3, y: 0.3 }, { x: 0.4, y: 0.25 })).toEqual(rect(0.3, 0.15, 0.5, 0.5))
  expect(moveCrop(crop, { x: 0.3, y: 0.3 }, { x: 2, y: -1 })).toEqual(rect(0.5, 0, 0.5, 0.5))
})

const crop = { x: 0.2, y: 0.2, width: 0.6, height: 0.6 }

// A handle at 0.5 ignores the pointer on that axis. In the second row the left side stops at 0.75,
// the smallest width of 0.05 short of the right side at 0.8.
test.each<[CropHandle, Point, CropRect]>([
  [{ x: 0, y: 0.5 }, { x: 0.3, y: 0.9 }, rect(0.3, 0.2, 0.5, 0.6)],
  [{ x: 0, y: 0.5 }, { x: 0.95, y: 0.5 }, rect(0.75, 0.2, 0.05, 0.6)],
  [{ x: 1, y: 0 }, { x: 1.4, y: -0.2 }, rect(0.2, 0, 0.8, 0.8)],
  [{ x: 0.5, y: 1 }, { x: 0, y: 0.1 }, rect(0.2, 0.2, 0.6, 0.05)],
])('a free crop moves the sides at its handle %o', (handle, to, expected) => {
  expect(resizeCropFree(crop, handle, to)).toEqual(expected)
})

// Only the pointer's x counts here; the height follows as half the width. In the last row the
// pointer is past the fixed corner, so the width falls back to 0.05 * 2 = 0.1.
test.each<[CropHandle, Point, CropRect]>([
  [{ x: 1, y: 1 }, { x: 0.6, y: 0.9 }, rect(0.2, 0.2, 0.4, 0.2)],
  [{ x: 0, y: 0 }, { x: 0, y: 0.3 }, rect(0, 0.1, 0.8, 0.4)],
  [{ x: 0, y: 0 }, { x: -3, y: 0.3 }, rect(0, 0.1, 0.8, 0.4)],
  [{ x: 1, y: 1 }, { x: 0, y: 0 }, rect(0.2, 0.2, 0.1, 0.05)],
])('a crop twice as wide as high stays so at its handle %o', (handle, to, expected) => {
  expect(resizeCropLocked({ ...crop, height: 0.3 }, handle, to, 2)).toEqual(expected)
})

// The pointer asks for a width of 0.5, but the 0.5 of height left below allows only 0.5 * aspect,
// so the crop stays as it was.
test('an upright crop of a wide video ends where the frame does', () => {
  const aspect = cropFractionAspect('9:16', 1920, 1080, 0) ?? 0
  const upright = { x: 0.5, y: 0.5, width: aspect / 2, height: 0.5 }
  expect(resizeCropLocked(upright, { x: 1, y: 1 }, { x: 1, y: 1 }, aspect)).toEqual(
    rect(0.5, 0.5, aspect / 2, 0.5),
  )
})
