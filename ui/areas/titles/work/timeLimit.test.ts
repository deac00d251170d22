/*
 * Checks the time limits that the shortest video sets, with durations turned into videos by
 * `limitOf`.
 */
import { expect, test } from 'vitest'
import { computeTimeLimit, isStartTooLate, maxHoldSec } from './timeLimit'

const limitOf = (...secs: (number | null)[]) =>
  computeTimeLimit(secs.map((durationSec) => ({ durationSec, fileName: `${durationSec}.mp4` })))

// 7.3 less 0.5 is 6.8, rounded down to 6.5; 0.8 leaves 0.3, which becomes 0.
test.each([
  [[null, 0], null],
  [[12, null, 7.3], { shortestSec: 7.3, shortestName: '7.3.mp4', startMaxSec: 6.5 }],
  [[0.8], { shortestSec: 0.8, shortestName: '0.8.mp4', startMaxSec: 0 }],
])('videos of %j seconds limit when a title may start', (secs, limit) => {
  expect(limitOf(...secs)).toEqual(limit)
})

// The text '7' doesn't count as 7, which would be too late.
test.each([
  [6.5, false],
  [6.6, true],
  ['7', false],
])('a title that starts at %j in a video of 7.3 s starts too late: %s', (startSec, isLate) => {
  expect(isStartTooLate({ startSec }, limitOf(7.3))).toBe(isLate)
  expect(isStartTooLate({ startSec }, null)).toBe(false)
})

// 5.3 rounds down to 5, 0.3 is raised to 0.5, and 98 is cut to 60.
test.each([
  [7.3, 2, 5],
  [7.3, 7, 0.5],
  [100, 2, 60],
])('in a video of %d s, a title that starts at %d s can stay for %d s', (secs, startSec, hold) => {
  const limit = limitOf(secs)
  expect(limit && maxHoldSec(limit, startSec)).toBe(hold)
})
