import { expect, test } from 'vitest'
import { moveCut } from './trimming'

test.each([
  ['stops before the next cut', [5, 10, 15], 10, 14.9, [5, 14.7, 15]],
  ['passes a later cut', [5, 10, 15, 20], 10, 17, [5, 17, 20]],
  ['passes an earlier cut', [5, 10, 15, 20], 10, 3, [3, 15, 20]],
  ['stays within the video', [5, 10], 10, 40, [5, 29.7]],
  ['stays where there is no room', [9.9, 10.2, 10.4], 10.2, 10.3, [9.9, 10.2, 10.4]],
])('a cut that is moved %s', (_, cuts, from, to, moved) => {
  expect(moveCut(cuts, from, to, 30)).toEqual(moved)
})
