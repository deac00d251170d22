/*
 * Checks with two tables how far a cut can be moved and when the parts may be replaced without a
 * loss.
 */
import { expect, test } from 'vitest'
import { DEFAULT_SCENE_EDITS } from '../../../../common/scenes/edits'
import { isCutAsFound, moveCut, toTypedCuts } from './trimming'

test.each([
  ['stops before the next cut', [5, 10, 15], 10, 14.9, [5, 14.7, 15]],
  ['passes a later cut', [5, 10, 15, 20], 10, 17, [5, 17, 20]],
  ['passes an earlier cut', [5, 10, 15, 20], 10, 3, [3, 15, 20]],
  ['stays within the video', [5, 10], 10, 40, [5, 29.7]],
  ['stays where there is no room', [9.9, 10.2, 10.4], 10.2, 10.3, [9.9, 10.2, 10.4]],
])('a cut that is moved %s', (_, cuts, from, to, moved) => {
  // The video lasts 30 seconds. The limits show a gap of 0.3: a cut dragged to 40 ends at 29.7,
  // and one dragged towards its neighbour at 15 ends at 14.7.
  expect(moveCut(cuts, from, to, 30)).toEqual(moved)
})

/**
 * Its score equals that of a cut set by hand, so the frame alone, 60 instead of 0, tells them
 * apart.
 */
const found = [{ frame: 60, pts_time: 2, score: 1 }]
const own = { overrides: [{ mark: 1, patch: { volume: 2 } }] }
test.each([
  ['that were found', true, found, {}],
  ['that were set by hand', false, toTypedCuts([2]), {}],
  ['of which one has edits of its own', false, found, own],
  ['that were never looked for', false, null, {}],
])('parts %s may be replaced at once: %s', (_, may, cuts, edits) => {
  expect(isCutAsFound({ cuts, edits: { ...DEFAULT_SCENE_EDITS, ...edits } })).toBe(may)
})
