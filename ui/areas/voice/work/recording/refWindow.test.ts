/*
 * Checks which part of a recording is chosen as the sample, with tables of made-up recordings. The
 * first table gives spans of speech to `selectSpeechWindow`; the second builds a loudness envelope
 * for `selectTokenWindow`, which goes by words and quiet. In both, `lengthOf` marks a recording of
 * more than 40 s as not complete, so its end may not be taken for a pause.
 */
import { expect, test } from 'vitest'
import { selectSpeechWindow, selectTokenWindow } from './refWindow'

type Window = [startSec: number, endSec: number] | null

/**
 * The times come from floating-point sums, so exact equality would be too strict.
 */
const near = (sec: number): number => expect.closeTo(sec, 6)
const windowOf = (window: Window) =>
  window && { startSec: near(window[0]), endSec: near(window[1]) }

/** No more than 40 seconds of a recording are listened to. */
const lengthOf = (secs: number) => ({ durationSec: Math.min(secs, 40), complete: secs <= 40 })

/** Speech begins, ends, begins again and so on at `changes`. */
test.each<[string, secs: number, changes: number[], Window]>([
  ['a short recording is taken from its first word', 9, [0.3, 8.8], [0.25, 9]],
  ['one with less than 8 s from there is not', 9, [1.2, 8.8], null],
  [
    'of a long one, what lies between two pauses',
    30,
    [0.3, 2.2, 2.6, 11.4, 11.8, 29.9],
    [2.4, 11.6],
  ],
  [
    'the longest pauses win, then the earliest start',
    30,
    [0, 1, 1.2, 10, 10.6, 11, 11.5, 20, 20.4, 30],
    [10.3, 20.2],
  ],
  ['then the earliest end', 30, [0, 4, 4.2, 12.25, 12.75, 13.25, 13.75, 30], [4.1, 12.5]],
  ['less than 0.04 s is no pause', 30, [0, 2, 2.5, 11, 11.03, 30], null],
  ['the end of a recording is one', 39, [0, 30, 30.4, 38.9], [30.2, 39]],
  ['but not while somebody speaks', 39, [0, 30, 30.4, 39], null],
  ['nor where only the listening ends', 50, [0, 30, 30.4, 38.9], null],
  ['nobody speaks', 30, [], null],
])('%s', (_, secs, changes, window) => {
  // Changes at even places begin a span and the next one ends it: 0, 30, 30.4, 39 gives two spans
  // with a pause around 30.2.
  const speech = changes.flatMap((startSec, index) => {
    const endSec = changes[index + 1] ?? 0
    return index % 2 === 0 ? [{ startSec, endSec }] : []
  })
  // The narrower of its two pauses ranks a window. Where the longest pauses win, 10.3 to 20.2 and
  // 11.25 to 20.2 both rank 0.4, and the earlier start is kept.
  expect(selectSpeechWindow({ ...lengthOf(secs), speech })).toEqual(windowOf(window))
})

const HOP = 0.02

/** It is quieter from one time to another, and so on at `quiet`. */
test.each<[string, secs: number, words: number[], quiet: number[], Window]>([
  [
    'an early first word: from the start to the last quiet moment',
    30,
    [0.8, 20],
    [9, 9.2],
    [0, 9.15],
  ],
  [
    'a late one: from shortly before the quiet ends',
    30,
    [2, 20],
    [1.5, 2.02, 11, 11.2],
    [1.97, 11.15],
  ],
  ['the longer quiet before it counts', 30, [2, 20], [1.3, 1.5, 1.6, 1.7, 10, 10.2], [1.45, 10.15]],
  ['without any, from the quietest moment', 30, [2, 20], [10, 10.2], [1.21, 10.15]],
  ['a short recording to its end', 9.5, [0.5, 9], [], [0, 9.5]],
  ['less than 8 s', 7.9, [0.5, 7], [], null],
  ['no words', 30, [], [], null],
])('without speech spans: %s', (_, secs, timestamps, quiet, window) => {
  const { durationSec, complete } = lengthOf(secs)
  // The middle of a frame decides: after an odd number of changes it is quiet.
  const rms = Array.from({ length: Math.floor(durationSec / HOP) }, (_, index) => {
    const changes = quiet.filter((sec) => sec < (index + 0.5) * HOP).length
    return changes % 2 === 0 ? 0.1 : 0.01
  })
  const heard = { speech: null, text: '', tokens: timestamps.map(() => '▁chào'), timestamps }
  const analysis = { ...heard, rms, rmsHopSec: HOP, durationSec, complete }
  // Quiet from 9 to 9.2 s covers frames 450 to 459. Averaged over five frames, 452 to 457 are
  // equally quiet, and the last has its middle at 457.5 × 0.02 = 9.15.
  expect(selectTokenWindow(analysis)).toEqual(windowOf(window))
  // No row has three timestamps, so these tokens cannot be matched with times.
  expect(selectTokenWindow({ ...analysis, tokens: ['▁chào', '▁em', '▁nhé'] })).toBeNull()
})
