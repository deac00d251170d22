/*
 * Checks the pure parts of rendering: the FFmpeg filter that mixes two sounds, and the arithmetic
 * that ends clips on whole pictures. The expected lengths hold for 30 pictures a second, cut to
 * three decimals.
 */
import { expect, test } from 'vitest'
import { endWithVoice, leaveAt, mixFilter, type PlayedClip } from './renderArgs'

const MIX = 'amix=inputs=2:duration=shortest:normalize=0,alimiter=limit=0.97[aout]'

// A volume of 1 needs no stage of its own. Others are kept between 0 and 2, so 3 becomes 2.00 and
// -1 becomes 0.00, while NaN counts as 1.
test.each([
  [1, 1, `[0:a][1:a]${MIX}`],
  [0.5, 1.25, `[0:a]volume=0.50[s];[1:a]volume=1.25[v];[s][v]${MIX}`],
  [3, Number.NaN, `[0:a]volume=2.00[s];[s][1:a]${MIX}`],
  [1, -1, `[1:a]volume=0.00[v];[0:a][v]${MIX}`],
])('mixes the clips at volume %d with the voice-over at %d', (source, voice, filter) => {
  expect(mixFilter(source, voice)).toBe(filter)
})

const piece = (secs: number, outpoint: number | null = null): PlayedClip => ({
  path: 'clip.mp4',
  outpoint,
  secs,
})

// For example, 0.31 s is 9.3 pictures, rounded to 9, which end at 0.3 s.
test.each([
  ['plays whole without an outpoint', 6, null, piece(6)],
  ['ends between two pictures', 6, 0.31, piece(0.3, 0.3)],
  ['ends before the next picture, not with it', 6, 2 / 3, piece(0.666, 0.666)],
  ['keeps at least one picture', 6, 0.001, piece(0.033, 0.033)],
  ['plays whole when less than a picture would be left', 6, 5.99, piece(6)],
  ['plays whole when it is shorter', 6, 9, piece(6)],
])('a clip %s', (_, secs, outpoint, result) => {
  expect(leaveAt('clip.mp4', secs, outpoint)).toEqual(result)
})

test.each([
  ['in a clip', 3, [piece(2), piece(1, 1)]],
  ['in a picture, which plays to its end', 3.01, [piece(2), piece(1.033, 1.033)]],
  ['with a clip', 4, [piece(2), piece(2)]],
  ['after the last clip', 9, [piece(2), piece(2), piece(2)]],
])('the picture ends with a voice-over that ends %s', (_, voiceSecs, played) => {
  expect(endWithVoice([piece(2), piece(2), piece(2)], voiceSecs)).toEqual(played)
})

// The voice-over outlasts the first clip, which must still keep its own outpoint of 3.
test('a clip that is left before the voice-over ends stays cut', () => {
  const pieces = [piece(3, 3), piece(2)]
  expect(endWithVoice(pieces, 5)).toEqual(pieces)
})
