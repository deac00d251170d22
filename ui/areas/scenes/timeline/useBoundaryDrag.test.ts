/*
 * Checks that a moved boundary stops at its neighbours or at the ends of a 30-second video.
 */
import { expect, test } from 'vitest'
import { moveBoundary } from './useBoundaryDrag'

// The expected times imply a gap of 0.3: after 1, the earliest is 1.3.
test.each([
  ['a cut towards the one before', [1, 4, 9, 20], 1, 0, 1.3],
  ['a cut towards the one after', [1, 4, 9, 20], 1, 15, 8.7],
  ['the start of what is kept', [1, 4, 9, 20], 0, -2, 0],
  ['the same beyond the first cut', [1, 4, 9, 20], 0, 6, 3.7],
  ['the end of what is kept', [1, 4, 9, 20], 3, 40, 30],
  ['the same before the last cut', [1, 4, 9, 20], 3, 2, 9.3],
  ['a cut without room', [1, 1.2, 1.5, 20], 1, 1.4, 1.2],
])('moves %s', (_, bounds, index, to, time) => {
  expect(moveBoundary(bounds, index, to, 30)).toEqual(bounds.with(index, time))
})
