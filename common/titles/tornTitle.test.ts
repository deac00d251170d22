/*
 * Checks the limits and fallbacks of the times that `tornTiming` returns.
 */
import { expect, test } from 'vitest'
import { tornTiming } from './tornTitle'

// -3 is raised to 0, and 0 gives way to 5.
test.each([
  [8, 8],
  [100, 60],
  [0, 5],
  [-3, 5],
  ['7', 5],
  [Number.POSITIVE_INFINITY, 5],
])('a box that is to stay for %s s stays for %d s', (boxDurationSec, secs) => {
  expect(tornTiming({ boxDurationSec })).toEqual({
    startSec: 0,
    boxDurationSec: secs,
    holdSec: null,
  })
})

// The box plus 1.5 s wins even over the limit of 60.
test.each([
  [5, 3, 6.5],
  [5, 70, 60],
  [100, 60, 61.5],
])(
  'with a box of %d s, a title of %d s stays until the slogan has shown: %d s',
  (boxDurationSec, holdSec, secs) => {
    expect(tornTiming({ boxDurationSec, holdSec }).holdSec).toBe(secs)
  },
)
