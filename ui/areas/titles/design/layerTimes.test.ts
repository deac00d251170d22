/*
 * Checks how the times of layers and of the whole title depend on each other. Layers count their
 * start from the start of the title, while a retiming is given in seconds of the video, so when
 * the title's start moves, the other layers' starts have to be counted anew.
 */
import { expect, test } from 'vitest'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import {
  changeLayer,
  retimeFreeformLayers,
  setLayerTiming,
  stretchLayersToHold,
} from './layerTimes'

const design = (startSec: number, holdSec: number, ...times: [start: number, duration: number][]) =>
  mergeFreeformConfig({
    startSec,
    holdSec,
    layers: times.map(([start, duration], index) => ({ id: `${index}`, start, duration })),
  })
const timesOf = ({ layers }: Pick<ReturnType<typeof design>, 'layers'>) =>
  layers.map(({ start, duration }) => [start, duration])

// Times are rounded to tenths; a start stays within 0 and 60 s, and a duration within 0.3 and 60
// s.
test.each([
  [1.26, 2.04, [1.3, 2]],
  [-1, 0.1, [0, 0.3]],
  [70, 70, [60, 60]],
])(
  'a layer can start at %d s and last %d s only within its limits',
  (start, duration, expected) => {
    const [layer] = design(0, 5, [0, 5]).layers
    expect(layer && timesOf({ layers: [setLayerTiming(layer, start, duration)] })).toEqual([
      expected,
    ])
  },
)

// The second layer ends at 4.97 of 5 s, which still counts as the end, so with 8 s it lasts 7.
// With 1 s it would have no time left and stays as it was. The others end well before or after the
// title and are left alone.
test.each([
  ['longer', 8, [0, 8], [1, 7], [1, 2], [8.5, 2]],
  ['shorter', 3, [0, 3], [1, 2], [1, 2], [8.5, 2]],
  ['too short for it', 1, [0, 1], [1, 3.97], [1, 2], [8.5, 2]],
])('layers that last to the end of a title do so when it gets %s', (_, newHold, ...expected) => {
  const { layers } = design(0, 5, [0, 5], [1, 3.97], [1, 2], [8.5, 2])
  expect(timesOf({ layers: stretchLayersToHold(layers, 5, newHold) })).toEqual(expected)
})

// With an earlier start, the title moves from 2 to 0.5 s. The other layer still shows at 3 s of
// the video, so its own start becomes 2.5, and its end at 7 s makes the title 6.5 s long. A layer
// that starts after the title's end does not lengthen it.
test.each([
  ['the only layer', design(2, 5, [0, 5]), [1, 3], [1, 2], [[0, 2]]],
  ['hardly any time', design(2, 5, [0, 5]), [1, 1.1], [1, 0.5], [[0, 0.3]]],
  [
    'an earlier start',
    design(2, 5, [0, 5], [1, 4]),
    [0.5, 2],
    [0.5, 6.5],
    [
      [0, 1.5],
      [2.5, 4],
    ],
  ],
  [
    'a later start',
    design(2, 5, [0, 5], [1, 4]),
    [4, 6],
    [3, 4],
    [
      [1, 2],
      [0, 4],
    ],
  ],
  [
    'a layer that nobody sees',
    design(2, 5, [0, 5], [7, 3]),
    [3, 7],
    [3, 4],
    [
      [0, 4],
      [6, 3],
    ],
  ],
])('a title begins and ends with its layers: %s', (_, config, [from, to], [start, hold], times) => {
  const retimed = retimeFreeformLayers(config, '0', from as number, to as number)
  expect([retimed.startSec, retimed.holdSec, timesOf(retimed)]).toEqual([start, hold, times])
})

// The title grows to the layer's new end, 6 + 5 = 11, but does not shrink when the layer ends
// sooner.
test.each([
  ['starts later', { start: 6 }, 11],
  ['stays longer', { duration: 7 }, 7],
  ['goes earlier', { duration: 2 }, 5],
  ['gets another look', { opacity: 0.5 }, 5],
])('a title lasts as long as a layer that %s', (_, changes, holdSec) => {
  expect(changeLayer(design(0, 5, [0, 5]), '0', changes)).toMatchObject({
    holdSec,
    layers: [changes],
  })
})

test('no layer gets so far from the others that it would never be seen', () => {
  const config = design(0, 5, [0, 5], [1, 2])
  // A retiming that cannot be done gives back the very same object, hence toBe.
  expect(retimeFreeformLayers(config, '1', 70, 72)).toBe(config)
})
