/*
 * Checks how design settings of any shape become a complete config, and what its layers then say
 * and when they show. The configs are built through `mergeFreeformConfig`, so its defaults and
 * clamps already apply when the text and timing functions read them. The tables share no state.
 */
import { expect, test } from 'vitest'
import { isLayerDrawable, layerTiming, mergeFreeformConfig, textOfLayer } from './freeformConfig'

test.each([
  [null, { startSec: 0, holdSec: 5, texts: '', layers: [{ id: 'title' }, { id: 'sub' }] }],
  [
    { startSec: -3, holdSec: 0.1, layers: [] },
    { startSec: 0, holdSec: 0.5, layers: [] },
  ],
  // The ids of the others stay as they are, for the texts of each video are found by them.
  [{ layers: [7, {}] }, { layers: [{ id: 'layer-1', kind: 'text', effectIn: 'none' }] }],
  [
    { layers: [{ fontWeight: 650, round: 'true' }] },
    { layers: [{ fontWeight: 900, round: false }] },
  ],
  [{ layers: [{ cropLeft: 0.6, cropRight: 0.5 }] }, { layers: [{ cropLeft: 0, cropRight: 0 }] }],
  [
    { layers: [{ cropLeft: 0.6, cropRight: 0.3 }] },
    { layers: [{ cropLeft: 0.6, cropRight: 0.3 }] },
  ],
  [
    { layers: [{ id: 'news-label' }, { id: 'comment-user' }, { id: 'a' }] }, // of an earlier version
    { layers: [{ role: 'label' }, { role: 'detail' }, { role: 'title' }] },
  ],
  [
    { layers: [{ id: 'title', y: 0.63, color: '#ff0000' }] }, // where an earlier version had it
    { layers: [{ y: 0.625, stands: 'bottom', color: '#ff0000' }] },
  ],
  [{ layers: [{ id: 'title', y: 0.3 }] }, { layers: [{ y: 0.3, stands: 'set' }] }],
  [
    { layers: [{ id: 'title', y: 0.63, width: 0.98 }] }, // the second line was deleted
    { layers: [{ y: 0.63, width: 0.98, stands: 'set' }] },
  ],
  [
    {
      layers: [
        { id: 'title', x: 0.5, y: 0.63, width: 0.76, fontSize: 110 },
        { id: 'sub', x: 0.5, y: 0.757, width: 0.76, fontSize: 52 },
      ],
    },
    {
      layers: [
        { y: 0.63, width: 0.76, stands: 'set' },
        { y: 0.757, width: 0.76, stands: 'set' },
      ],
    },
  ],
  [
    {
      layers: [
        { id: 'title', x: 0.5, y: 0.63, width: 0.76, fontSize: 74 },
        { id: 'sub', x: 0.5, y: 0.757, width: 0.76, fontSize: 52 },
        { id: 'shop', x: 0.2 },
      ],
    },
    { layers: [{ stands: 'bottom' }, { y: 0.774, stands: 'top' }, { x: 0.2, stands: 'set' }] },
  ],
  [
    {
      layers: [
        { id: 'torn-box', kind: 'image', duration: 5 },
        { id: 'torn-title', kind: 'text' },
        { id: 'torn-slogan1', kind: 'text', start: 5 }, // when the paper is gone
      ],
    },
    { layers: [{ goesWith: ['torn-title'] }, { goesWith: [] }, { goesWith: [] }] },
  ],
  [{ layers: [{ cropTop: 1.2, x: Number.NaN }] }, { layers: [{ cropTop: 0.95, x: 0.5 }] }],
])('%j becomes a complete design', (given, expected) => {
  const merged = mergeFreeformConfig(given)
  expect(merged).toMatchObject(expected)
  // A second merge must change nothing: a title moved from 0.63 to 0.625 no longer matches the
  // earlier place, so it isn't moved again.
  expect(mergeFreeformConfig(merged)).toEqual(merged)
})

// Only a string under the layer's id replaces its own text, so 5 is ignored. An empty string does
// replace it, and leaves nothing to draw.
test.each([
  ['', 'own', true],
  ['{"a":"of this video"}', 'of this video', true],
  ['{"a":""}', '', false],
  ['{"a":5}', 'own', true],
  ['not JSON', 'own', true],
])('with the texts %j a layer says %j', (texts, expected, isDrawable) => {
  const config = mergeFreeformConfig({ texts, layers: [{ id: 'a', text: 'own' }] })
  const [layer] = config.layers
  if (!layer) throw new Error('The layer is missing.')
  expect(textOfLayer(config, layer)).toBe(expected)
  expect(isLayerDrawable(config, layer)).toBe(isDrawable)
})

// The hold falls back to 5, so the title runs from 2 to 7. Text `a` shows from 3 to 4 and `b` from
// 4 to 6, which gives a paper with both 3 to 6. With blank texts only, it gets no time.
test.each([
  [[], { from: 2, to: 7 }], // it goes with no text of this design
  [['a'], { from: 3, to: 4 }],
  [['a', 'b'], { from: 3, to: 6 }],
  [['empty'], { from: 2, to: 2 }],
])('a paper that goes with the texts %j shows while they do', (goesWith, expected) => {
  const config = mergeFreeformConfig({
    startSec: 2,
    layers: [
      { id: 'paper', kind: 'box', goesWith },
      { id: 'a', text: 'A', start: 1, duration: 1 },
      { id: 'b', text: 'B', start: 2, duration: 2 },
      { id: 'empty', text: ' ' },
    ],
  })
  const [paper] = config.layers
  expect(paper && layerTiming(config, paper)).toEqual(expected)
})

// The first layer would last until 3 + 10 = 13 but is cut at 2 + 5 = 7. A start of 6 is held to 5,
// so the second begins and ends at 7.
test.each([
  [1, 10, { from: 3, to: 7 }],
  [6, 1, { from: 7, to: 7 }],
])('a layer that starts after %d s shows while the title does', (start, duration, expected) => {
  const config = mergeFreeformConfig({ startSec: 2, layers: [{ start, duration }] })
  expect(config.layers.map((layer) => layerTiming(config, layer))).toEqual([expected])
})
