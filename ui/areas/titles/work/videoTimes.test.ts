/*
 * Tests how a title's times are fitted to the length of a video, and how a change made in that
 * fitted view gets back into the user's own design. The path is the same in most tests: timedFor
 * turns the own design into the one seen at a given length, a change is made to it, and
 * withOwnTimes carries the change back. Fitting the result again at several lengths shows whether
 * other times have moved. Most cases use the torn preset, where a slogan follows the title.
 */
import { expect, test } from 'vitest'
import {
  type FreeformConfig,
  layerTiming,
  mergeFreeformConfig,
} from '../../../../common/titles/freeformConfig'
import { bakeFreeformTexts } from '../design/layerTexts'
import { changeLayer, retimeFreeformLayers, retimeTitle } from '../design/layerTimes'
import { createImageLayer, createTextLayer } from '../design/newLayers'
import { TITLE_PRESETS } from '../design/presets'
import { mergeDesign, type TitleConfig } from './titleTemplates'
import type { TitleVideo } from './titleVideo'
import { lateTexts, timedFor, withOwnTimes } from './videoTimes'

const designs = Object.fromEntries(TITLE_PRESETS.map(({ id, config }) => [id, config]))
const torn = designs.torn as FreeformConfig
const texts = JSON.stringify({
  'torn-title': 'A',
  'torn-desc': 'B',
  'torn-slogan1': 'C',
  'torn-slogan2': 'D',
})

const video = (durationSec: number | null) => ({ durationSec, texts: [] }) as unknown as TitleVideo
/**
 * Lateness is asked of the fitted times and not of the stored ones, so a text that was shortened
 * to fit does not count as late.
 */
const missing = (config: TitleConfig, secs: number | null) =>
  lateTexts(timedFor(config, secs), video(secs))

/** When the title and the slogan are seen. */
const turns = (config: FreeformConfig, secs: number | null) => {
  // Gives a from and a to for the title and the first slogan, in seconds of the video. The new
  // text layer below only satisfies the type if an id is not found.
  const timed = timedFor(config, secs)
  return ['torn-title', 'torn-slogan1'].map((id) => {
    const layer = timed.layers.find((one) => one.id === id)
    const { from, to } = layerTiming(timed, layer ?? createTextLayer())
    return [from, to]
  })
}

/**
 * What change returns is spread last and wins over the layer's own fields; an empty object leaves
 * the layer as it is.
 */
const withLayers = (change: (layer: FreeformConfig['layers'][number]) => object) => ({
  ...torn,
  layers: torn.layers.map((layer) => ({ ...layer, ...change(layer) })),
})
/** The times that an earlier version gave the same design. */
const earlier = withLayers(({ id }) => {
  // Title and description begin a little apart but both end at 5 s: 0.4 + 4.6 and 0.5 + 4.5.
  if (id === 'torn-title') return { start: 0.4, duration: 4.6 }
  if (id === 'torn-desc') return { start: 0.5, duration: 4.5 }
  return id.startsWith('torn-slogan') ? { duration: 5 } : {}
})

// Unfitted, the two turns take 5 s each, 10 s together. A video of 5 s halves them, which also
// moves the earlier version's start from 0.4 to 0.2. When the title begins at 1 s, only 4 s are
// left to share, so the turns are 1 to 3 and 3 to 5. An unknown length leaves the times as they
// are.
test.each<[string, FreeformConfig, number | null, number[][]]>([
  [
    '20 s',
    torn,
    20,
    [
      [0, 5],
      [5, 10],
    ],
  ],
  [
    '5 s',
    torn,
    5,
    [
      [0, 2.5],
      [2.5, 5],
    ],
  ],
  [
    '1 s',
    torn,
    1,
    [
      [0, 0.5],
      [0.5, 1],
    ],
  ],
  [
    'a length that nobody knows',
    torn,
    null,
    [
      [0, 5],
      [5, 10],
    ],
  ],
  [
    '5 s, with a look of the user’s',
    withLayers(() => ({ color: '#ff0000' })),
    5,
    [
      [0, 2.5],
      [2.5, 5],
    ],
  ],
  [
    '5 s, in a saved design',
    mergeFreeformConfig(bakeFreeformTexts({ ...torn, texts })),
    5,
    [
      [0, 2.5],
      [2.5, 5],
    ],
  ],
  [
    '5 s, in an earlier version',
    earlier,
    5,
    [
      [0.2, 2.5],
      [2.5, 5],
    ],
  ],
  [
    '5 s, when the whole title begins later',
    { ...torn, startSec: 1 },
    5,
    [
      [1, 3],
      [3, 5],
    ],
  ],
  [
    '5 s, with a text that the user has added',
    { ...torn, layers: [...torn.layers, createTextLayer()] },
    5,
    [
      [0, 2.5],
      [2.5, 5],
    ],
  ],
])('texts that follow each other share the time of a video of %s', (_, config, secs, expected) => {
  const shown = { ...config, texts }
  // Fitted times are fractions, so each number is compared with a tolerance.
  expect(turns(shown, secs).flat()).toEqual(expected.flat().map((sec) => expect.closeTo(sec)))
  expect(missing(shown, secs)).toEqual([])
})

test('a title has all of its time where nothing is said after it', () => {
  // A slogan of one space counts as no text, so the title need not share 3 s with it and keeps the
  // time it has in 20 s.
  const written = { ...torn, texts: JSON.stringify({ 'torn-title': 'A', 'torn-slogan1': ' ' }) }
  expect(turns(written, 3)[0]).toEqual(turns(written, 20)[0])
  const fixed = mergeDesign('tiktok-torn', { title: 'A', bannerLine1: '', bannerLine2: '' })
  // toBe asks for the very same object: where nothing has to be fitted, no copy is made.
  expect(timedFor(fixed, 3)).toBe(fixed)
})

test('times of the user’s own hold, and what they keep out of a video is named', () => {
  const later = { ...changeLayer(torn, 'torn-slogan2', { start: 6 }), texts }
  // The second slogan lasts 5 s, so a start at 6 makes the design hold until 11. The times are
  // then the user's and are no longer shortened: in a video of 5 s, C would begin at 5 and D at 6,
  // too late for both.
  expect(later.holdSec).toBe(11)
  expect(missing(later, 20)).toEqual([])
  expect(missing(later, 5)).toEqual(['C', 'D'])
  expect(missing({ ...later, texts: '{"torn-title":"A"}' }, 5)).toEqual([]) // no samples
})

test('who changes a title in a short video sets its times only with a time', () => {
  const own = { ...torn, texts }
  const seen = timedFor(own, 5)
  const coloured = changeLayer(seen, 'torn-title', { color: '#ff0000' })
  // The fitted title ends at 2.5 s, but a new colour must not write that into the own design,
  // which keeps its 5 s.
  expect(withOwnTimes(own, seen, coloured)).toEqual(
    changeLayer(own, 'torn-title', { color: '#ff0000' }),
  )
  const added = { ...seen, layers: [...seen.layers, createTextLayer('shop')] }
  expect(turns(withOwnTimes(own, seen, added), 5)).toEqual(turns(own, 5))
  // This does change a time, so the times seen in the short video become the user's own. A video
  // of 20 s then shows 0 to 2.5 and 2.5 to 4 as well.
  const shorter = retimeTitle(seen, 0, 4)
  expect(turns(withOwnTimes(own, seen, shorter), 20)).toEqual([
    [0, 2.5],
    [2.5, 4],
  ])
})

// The last column is where the logo is expected at every length, even past the end of the video. A
// start of 12 becomes 13 because the whole title begins at 1 s.
test.each<[string, number, (seen: FreeformConfig) => FreeformConfig, logo: number[]]>([
  ['dragged to the end', 4.3, (seen) => retimeFreeformLayers(seen, 'logo', 3.8, 8.8), [3.8, 8.8]],
  ['dragged to the end', 18, (seen) => retimeFreeformLayers(seen, 'logo', 13, 18), [13, 18]],
  ['dragged to the front', 4.3, (seen) => retimeFreeformLayers(seen, 'logo', 0, 5), [0, 5]],
  ['given a time', 4.3, (seen) => changeLayer(seen, 'logo', { start: 12 }), [13, 18]],
])('a logo that is %s in a video of %d s moves nothing else', (_, secs, change, expected) => {
  const logo = { ...createImageLayer('data:', 'logo'), start: 1 }
  const own = { ...torn, startSec: 1, layers: [...torn.layers, logo], texts }
  const seen = timedFor(own, secs)
  const once = withOwnTimes(own, seen, change(seen))
  // A second round with only a colour checks that the logo's new time survives a later change that
  // has nothing to do with time.
  const seenAgain = timedFor(once, 4.3)
  const coloured = changeLayer(seenAgain, 'torn-title', { color: '#ff0000' })
  for (const changed of [once, withOwnTimes(once, seenAgain, coloured)]) {
    // The texts run until 11 s, so 4.3 and 9 shorten them while 18 and 30 leave them alone. The
    // logo has to stay put in both cases.
    for (const length of [4.3, 9, 18, 30]) {
      expect(turns(changed, length).flat()).toEqual(
        turns(own, length)
          .flat()
          .map((sec) => expect.closeTo(sec)),
      )
      const timed = timedFor(changed, length)
      const { from, to } = layerTiming(timed, timed.layers.find(({ id }) => id === 'logo') ?? logo)
      expect([from, to]).toEqual(expected.map((sec) => expect.closeTo(sec)))
    }
  }
})

test.each(['gradient', 'intro', 'news', 'comment'])(
  'a design whose texts are seen together is as it was: %s',
  (id) => {
    const design = designs[id] as FreeformConfig
    // The added text begins just when the design's own hold ends. Even so, the design must come
    // back as the same object in a video of 1.5 s.
    const later = { ...createTextLayer('shop'), text: 'Minh Thảo', start: design.holdSec }
    const longer = { ...design, holdSec: 10, layers: [...design.layers, later] }
    expect(timedFor(design, 1.5)).toBe(design)
    expect(timedFor(longer, 1.5)).toBe(longer)
  },
)

const slogan = { title: 'A', bannerLine1: 'C' }
// The third column lists just the fields to compare. A box time that the user gave stays at 6 s
// even in a video of 5 s, so the banner line C that follows it is reported as late. Without one,
// the box is shortened until C fits.
test.each<[object, number, object, string[]]>([
  [{}, 20, { boxDurationSec: 5 }, []],
  [{}, 5, { boxDurationSec: 2.5 }, []],
  [{}, 2, { boxDurationSec: 0.5 }, []],
  [{ boxDurationSec: 6 }, 5, { boxDurationSec: 6 }, ['C']],
])('a torn title with %j in a video of %d s', (given, secs, times, late) => {
  const config = mergeDesign('tiktok-torn', { ...slogan, ...given })
  expect(timedFor(config, secs)).toMatchObject(times)
  expect(missing(config, secs)).toEqual(late)
})
