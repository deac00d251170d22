/*
 * Checks the texts made of seconds, and the seconds read from texts, in tables where each row is a
 * case. The ruler's ticks are compared by their labels, so a change of the label format shows up
 * there too.
 */
import { expect, test } from 'vitest'
import { rulerLabel, rulerTicks } from './ruler'
import { formatClock, formatClockTime, formatTimecode, parseTimecode } from './times'

// The timecode rounds to tenths, the clock rounds down: 59.97 is 600 tenths, so 1:00.0, but 59
// whole seconds, so 0:59.
test.each([
  [-1, '0:00.0', '0:00', '0'],
  [2.5, '0:02.5', '0:02', '0:02.5'],
  [3.14, '0:03.1', '0:03', '0:03.1'],
  [59.97, '1:00.0', '0:59', '1:00'],
  [65, '1:05.0', '1:05', '1:05'],
  [7199.9, '119:59.9', '119:59', '119:59.9'],
])('%d seconds are shown', (seconds, timecode, clock, label) => {
  expect([formatTimecode(seconds), formatClock(seconds), rulerLabel(seconds)]).toEqual([
    ...[timecode, clock, label],
  ])
})

test.each([
  [-1, '00:00'],
  [125.4, '02:05'],
  [59.5, '01:00'],
  [6000, '100:00'],
])('%d seconds are shown as %s', (seconds, expected) => {
  expect(formatClockTime(seconds)).toBe(expected)
})

// Minutes are optional, but digits must follow the colon: 1:15,5 gives 60 + 15.5, and 1: gives
// null.
test.each([
  ['75.5', 75.5],
  [' 1:15,5 ', 75.5],
  ['0:05', 5],
  ['', null],
  ['1:', null],
  ['soon', null],
  ['1:02:03', null],
  ['-4', null],
])('"%s" is read as %s', (text, seconds) => {
  expect(parseTimecode(text)).toBe(seconds)
})

test.each([
  { duration: 7, zoom: 1, labels: ['0', '0:01', '0:02', '0:03', '0:04', '0:05', '0:06', '0:07'] },
  { duration: 60, zoom: 1, from: 41, labels: ['0:45', '0:50', '0:55', '1:00'] },
  { duration: 60, zoom: 5, from: 57, to: 59.4, labels: ['0:57', '0:58', '0:59'] },
  { duration: 1, zoom: 2, from: 0.75, labels: ['0:00.8', '0:00.9', '0:01'] },
  { duration: 36_000, zoom: 1, from: 30_000, labels: ['540:00', '600:00'] },
])('the ruler of $duration s at zoom $zoom', ({ duration, zoom, from, to, labels }) => {
  const ticks = rulerTicks(duration, zoom, from, to)
  expect(ticks.filter(({ major }) => major).map(({ time }) => rulerLabel(time))).toEqual(labels)
})
