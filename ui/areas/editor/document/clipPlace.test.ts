/*
 * Checks where `pipPlacement` puts a small clip in a corner of the canvas, with and without a
 * turn.
 */
import { expect, test } from 'vitest'
import { DEFAULT_CLIP_TRANSFORM } from '../../../../common/editor'
import { sampleClip } from '../gallery/sampleDocument'
import { pipPlacement } from './clipPlace'

const upright = { width: 1080, height: 1920 }

// At scale 0.32 the clip measures 345.6 by 614.4, so x is (1080 - 345.6) / 2 - 56 = 311.2, towards
// the left. A quarter turn swaps both sizes.
test.each([
  { rotation: 0, corner: 'pipTopLeft', x: -311.2, y: -596.8 },
  { rotation: 90, corner: 'pipBottomRight', x: 176.8, y: 731.2 },
] as const)('turned by $rotation degrees, a clip fits into the corner $corner', (placed) => {
  const { rotation, corner, x, y } = placed
  const clip = sampleClip('one', 0, 3, { transform: { ...DEFAULT_CLIP_TRANSFORM, rotation } })
  const { x: left, y: top, scale } = pipPlacement(clip, upright, corner)
  expect([left, top, scale]).toEqual([expect.closeTo(x), expect.closeTo(y), 0.32])
})
