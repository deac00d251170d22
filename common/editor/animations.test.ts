/*
 * Gives both animation functions a kind that their tables lack, and expects the values of a clip
 * at rest.
 */
import { expect, test } from 'vitest'
import { NUMBERS } from '../arithmetic'
import { animationAt } from './animations'
import { motionAt } from './motions'

test('a clip stays in its place where it comes and moves as only a later version knows', () => {
  const kind = 'spin' as never
  const clip = {
    durationSec: 2,
    fadeInSec: 0,
    fadeOutSec: 0,
    transition: { kind, durationSec: 1 },
    motion: { kind, intensity: 1 },
  }
  const still = { dx: 0, dy: 0, scale: 1 }
  // At 0.5 s, slideLeft would still have a dx of 0.25.
  expect(animationAt(NUMBERS, clip, 0.5)).toEqual(still)
  expect(motionAt(NUMBERS, clip, 0.5, { width: 9, height: 16 })).toEqual(still)
})
