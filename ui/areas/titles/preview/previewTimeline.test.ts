/*
 * Pins the preview's looping timeline at chosen moments, for a torn title and for one that simply
 * fades.
 */
import { expect, test } from 'vitest'
import { mergeDesign } from '../work/titleTemplates'
import { previewTimelineAt } from './previewTimeline'

// The box stands for 1.8 s at most and tears for 0.7 s, so 2.15 s is halfway: 0.35 / 0.7. The
// slogan fades in over 0.4 s from 2.5 s, the title fades out from 4.9 s, and the loop restarts at
// 6.9 s.
test.each([
  [0, {}, { boxProgress: 0, sloganOpacity: 0, overlayOpacity: 1 }],
  [2.15, {}, { boxProgress: 0.5, sloganOpacity: 0, overlayOpacity: 1 }],
  [2.7, {}, { boxProgress: null, sloganOpacity: 0.5, overlayOpacity: 1 }],
  [5.15, {}, { boxProgress: null, sloganOpacity: 0.5, overlayOpacity: 0.5 }],
  [6, {}, { boxProgress: null, sloganOpacity: 0, overlayOpacity: 0 }],
  [6.9, {}, { boxProgress: 0, sloganOpacity: 0, overlayOpacity: 1 }], // from the start
  [1.35, { boxDurationSec: 1 }, { boxProgress: 0.5, sloganOpacity: 0, overlayOpacity: 1 }],
])('a torn title after %d s with %j', (secs, given, { boxProgress, ...opacities }) => {
  const frame = previewTimelineAt(secs * 1000, mergeDesign('tiktok-torn', given))
  expect(frame).toEqual({
    boxProgress: boxProgress && expect.closeTo(boxProgress),
    sloganOpacity: expect.closeTo(opacities.sloganOpacity),
    overlayOpacity: expect.closeTo(opacities.overlayOpacity),
  })
})

// With a start at 3 s the wait is cut to 1 s and the loop lasts 8 s. Time 0 falls just after the
// 0.3 s fade-in. At 7.85 s, (7.85 + 1.3) mod 8 - 1 gives 0.15 s, half of that fade.
test.each([
  [0, 0, 1],
  [5.25, 0, 0.5],
  [6, 0, 0],
  [0, 3, 1], // it begins where the title is there
  [7, 3, 0], // and then waits for a second at most
  [7.85, 3, 0.5],
])('another title after %d s, when it starts at %d s', (secs, startSec, opacity) => {
  const frame = previewTimelineAt(secs * 1000, mergeDesign('tiktok-news', { startSec }))
  expect(frame.overlayOpacity).toBeCloseTo(opacity)
})
