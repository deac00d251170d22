/*
 * Checks what becomes of a model's raw commands. Each row of the table gives one raw element and
 * the command that should be left of it, or null where nothing should be. The rows cover numbers
 * brought to their limits, unfit optional fields dropped, fallbacks taken and whole commands
 * refused; a last test covers the cap on how many are kept.
 */
import { expect, test } from 'vitest'
import { sanitizeAiCommands } from './aiCommands'

const clipId = 'a'

test.each([
  [
    { op: 'motion', clipId: ' a ', kind: 'zoomIn', intensity: 7, more: 1 },
    { op: 'motion', clipId, kind: 'zoomIn', intensity: 1 },
  ],
  [
    { op: 'motion', clipId, kind: 'shake', intensity: '0.9' },
    { op: 'motion', clipId, kind: 'shake', intensity: 0.5 },
  ],
  [{ op: 'motion', clipId, kind: ' shake' }, null],
  [{ op: 'motion', kind: 'shake' }, null],
  [{ op: 'transform', clipId, x: '5' }, null],
  [
    { op: 'transform', clipId, x: 900, y: '5' },
    { op: 'transform', clipId, x: 540 },
  ],
  [{ op: 'trim', clipId }, null],
  [{ op: 'split', clipId, as: 'b' }, null],
  [
    { op: 'split', clipId, atSec: 2, as: 'not this!' },
    { op: 'split', clipId, atSec: 2 },
  ],
  [
    { op: 'reverse', clipId },
    { op: 'reverse', clipId, on: true },
  ],
  [
    { op: 'mute', clipId, on: 'yes' },
    { op: 'mute', clipId, on: false },
  ],
  [{ op: 'setText', clipId, content: ' ', style: { sizePx: '9' } }, null],
  [{ op: 'addText', content: '  ' }, null],
  [
    { op: 'addText', content: ' Sale ', preset: 'huge', animation: 'spin', durationSec: 900 },
    {
      op: 'addText',
      content: 'Sale',
      preset: 'caption',
      animation: null,
      durationSec: 60,
      style: {},
    },
  ],
  [
    { op: 'addShape', kind: 'line', style: { fill: null, stroke: 'red', weight: 1 } },
    { op: 'addShape', kind: 'line', style: { fill: null }, animation: null },
  ],
  [
    { op: 'closeGaps', track: ' V2 ' },
    { op: 'closeGaps', track: 'V2' },
  ],
  [{ op: 'constructor', clipId }, null],
  ['delete', null],
])('of %j is kept %j', (given, kept) => {
  // The strict comparison also fails on a key that is present but undefined, so such keys have to
  // be left out altogether.
  expect(sanitizeAiCommands([given])).toStrictEqual(kept ? [kept] : [])
})

test('of many commands the first count', () => {
  const many = Array.from({ length: 250 }, (_, atSec) => ({ op: 'split', clipId, atSec }))
  // The nonsense takes up none of the 200 places, because unusable commands go before the list is
  // cut; the last one kept is the split at second 199.
  const kept = sanitizeAiCommands([{ op: 'nonsense' }, ...many])
  expect([kept.length, kept.at(-1)]).toEqual([200, many[199]])
})
