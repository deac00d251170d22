/*
 * Checks where the preview leaps to and which part counts as shown, on a trimmed video with two
 * dropped parts in a row.
 */
import { expect, test } from 'vitest'
import { buildSceneSegments } from '../../../../common/scenes/edits'
import { leapFrom, segmentAt } from './preview'

/** 1-3, 3-5, 5-6 and 6-8 of a longer video; 3-6 is dropped. */
const segments = buildSceneSegments([3, 5, 6], 1, 8, [4, 5.5])
const [start, end] = [{ to: 1, isOver: true }, 8]

// The margin of 0.02 makes 7.98 count as over, but not 7.97. From 3 the leap passes both dropped
// parts at once.
test.each([
  [0, { to: 1, isOver: false }],
  [1, null],
  [2.99, null],
  [3, { to: 6, isOver: false }],
  [5.2, { to: 6, isOver: false }],
  [6, null],
  [end - 0.03, null],
  [end - 0.02, start],
  [end + 1, start],
])('the preview at %d s plays on or goes where something is kept', (time, expected) => {
  expect(leapFrom(segments, time, 0.02)).toEqual(expected)
})

// 2.99 lies within the margin of an inner end, but the margin counts only at the last kept end.
test('parts that follow each other are played without a leap', () => {
  const parts = buildSceneSegments([3], 0, 8, [])
  expect([2.97, 2.99, 3].map((time) => leapFrom(parts, time, 0.02))).toEqual([null, null, null])
})

// An end belongs to the next part, so 3 gives part 1, dropped or not.
test.each([
  [0, 0],
  [3, 1],
  [7.9, 3],
  [9, 3],
])('at %d s part %i is shown', (time, index) => {
  expect(segmentAt(segments, time)).toBe(index)
})
