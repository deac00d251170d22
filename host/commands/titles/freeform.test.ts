/*
 * Runs the filters of freeform titles through FFmpeg and measures which pixels light up, so they
 * are judged by what they show and not by their text. `lookAt` lays one white picture over a black
 * video and gives the bounds and brightness for each frame, and `areasOf` keeps the bounds alone.
 * The expected places come from `movementAt` on plain numbers or stand in the tests as pixels.
 * Tests that use `drawn` or `resolveLayers` need no video, since they look at what the page is
 * asked to draw.
 */
import { expect, test } from 'vitest'
import { NUMBERS } from '../../../common/arithmetic'
import { FREEFORM_EFFECTS, movementAt } from '../../../common/titles/effects'
import { mergeFreeformConfig } from '../../../common/titles/freeformConfig'
import { ffmpeg } from '../../../tests/support/clips'
import { freeformEffect } from './freeform'

const WIDTH = 100
const HEIGHT = 200

/** The picture of a white layer in the middle. */
const PICTURE = { x: 30, y: 90, width: 40, height: 20 }

interface Seen {
  /** Where the layer is: its left, top, right and bottom. */
  area: number[]
  /** Of its brightest pixel, up to 255. */
  brightness: number
}

/** What shows in each picture; null for nothing. */
async function lookAt(
  config: Record<string, unknown>,
  { fps = 30, begin = 0, picture = PICTURE } = {},
) {
  // Every input gets the same area, so this helper suits titles of one layer.
  const filter = freeformEffect.buildFilter(
    { width: WIDTH, height: HEIGHT, fps },
    config,
    () => picture,
  )
  // The layer is a single frame, as a drawn picture would be, so the filter itself has to make it
  // last. `passthrough` neither repeats nor drops frames, so an index in the output is a frame
  // number of the filter.
  const frames = await ffmpeg(
    ...['-f', 'lavfi', '-i', `color=black:s=${WIDTH}x${HEIGHT}:r=${fps}:d=3`],
    ...['-f', 'lavfi', '-i', `color=white:s=${picture.width}x${picture.height},trim=end_frame=1`],
    ...['-filter_complex', `[0:v]setpts=PTS+${begin}/TB[bg];${filter}`, '-map', '[v]'],
    ...['-fps_mode', 'passthrough', '-f', 'rawvideo', '-pix_fmt', 'gray', '-'],
  )
  // In `gray` a pixel is one byte.
  const size = WIDTH * HEIGHT
  return Array.from({ length: frames.length / size }, (_, index): Seen | null => {
    const xs: number[] = []
    const ys: number[] = []
    const pixels = frames.subarray(index * size, (index + 1) * size)
    for (const [at, brightness] of pixels.entries()) {
      // Faint pixels, such as those of a softened edge, do not count towards the bounds.
      if (brightness < 30) continue
      xs.push(at % WIDTH)
      ys.push(Math.floor(at / WIDTH))
    }
    if (xs.length === 0) return null
    // Right and bottom lie just past the last lit pixel, so columns 30 to 69 give 30 and 70.
    const area = [Math.min(...xs), Math.min(...ys), Math.max(...xs) + 1, Math.max(...ys) + 1]
    return { area, brightness: Math.max(...pixels) }
  })
}

const areasOf = async (...given: Parameters<typeof lookAt>) =>
  (await lookAt(...given)).map((seen) => seen?.area ?? null)

test.each(FREEFORM_EFFECTS)('a layer moves in the video as on the screen: %s', async (effect) => {
  const effects = { effectIn: effect, effectOut: effect }
  const time = { start: 0.5, duration: 1.5 }
  const seen = await lookAt({ layers: [{ kind: 'box', y: 0.5, width: 0.4, ...time, ...effects }] })
  // Frames 15 to 59 run from 0.5 seconds to just before 2, the whole time of the layer.
  for (let frame = 15; frame < 60; frame++) {
    // `moveLayer` puts the same function into FFmpeg expressions; here it works with plain
    // numbers, and both have to agree.
    const onScreen = movementAt(NUMBERS, { from: 0.5, to: 2, ...effects }, frame / 30)
    const { dx, dy, scale, reveal, opacity } = onScreen
    // A layer this faint or narrow has no edges that can be measured well.
    if (opacity < 0.2 || reveal < 0.1) continue
    // 20 and 10 are half the width and height of the picture. Scaling works around the middle,
    // while a reveal moves the right edge only.
    const left = (0.5 + dx) * WIDTH - 20 * scale
    const [top, bottom] = [-10, 10].map((half) => (0.5 + dy) * HEIGHT + half * scale)
    const edges = [left, top, left + 40 * scale * reveal, bottom]
    const { area = [], brightness = 0 } = seen[frame] ?? {}
    // A frame that shows nothing counts as zeros, so it misses by many pixels and fails.
    const misses = edges.map((edge = 0, index) => Math.abs(edge - (area[index] ?? 0)))
    // The tolerance leaves room for places and sizes that are rounded to whole pixels.
    expect(Math.max(...misses), `pixels in frame ${frame}`).toBeLessThan(1.5)
    expect(brightness / 255, `frame ${frame}`).toBeCloseTo(opacity, 1)
  }
})

const IN_PLACE = [30, 90, 70, 110]

/** 0.2 of the 0.5 seconds in which it comes, a layer has gone 0.784 of its way. */
test.each([
  ['none', IN_PLACE],
  ['fade', IN_PLACE],
  ['slide-left', [22, 90, 62, 110]],
  ['slide-right', [38, 90, 78, 110]],
  ['slide-up', [30, 105, 70, 125]],
  ['slide-down', [30, 75, 70, 95]],
  ['zoom', [32, 91, 69, 109]],
  ['pop', [30, 90, 71, 110]], // beyond its size
  ['reveal', [30, 90, 61, 110]],
])('a layer comes and goes in the same way: %s', async (effect, onItsWay) => {
  const time = { start: 0.5, duration: 1.5, effectIn: effect, effectOut: effect }
  const areas = await areasOf({ layers: [{ kind: 'box', y: 0.5, width: 0.4, ...time }] })
  // The moments below are frames 12, 21, 36, 54 and 63. 0.7 is 0.2 seconds after the start and 1.8
  // is 0.2 before the end, so the layer must be at the same place in both.
  const at = (sec: number) => areas[Math.round(sec * 30)]
  expect([0.4, 0.7, 1.2, 1.8, 2.1].map(at)).toEqual([null, onItsWay, IN_PLACE, onItsWay, null])
})

test.each(['reveal', 'zoom', 'pop'])(
  'a layer moves steadily, whatever the rate of the video: %s',
  async (effectIn) => {
    const areas = await areasOf(
      { layers: [{ kind: 'box', y: 0.5, width: 0.4, effectIn }] },
      { fps: 50 },
    )
    // Twelve frames at 50 a second reach 0.22 seconds. A pop grows beyond its size and has to
    // shrink again later, so its whole way would not pass.
    const shown = areas.slice(0, 12).filter((area) => area !== null)
    // Negated, so that a left edge moving outwards grows just as a right one does.
    const lefts = shown.map(([left = 0]) => -left)
    const rights = shown.map(([, , right = 0]) => right)
    for (const edges of [lefts, rights]) {
      // How far each edge is behind the furthest one so far: 1, 3, 2 would give 0, 0, 1. If
      // nothing showed, the maximum would be -Infinity, which fails as well.
      const waysBack = edges.map((edge, at) => Math.max(...edges.slice(0, at + 1)) - edge)
      expect(Math.max(...waysBack)).toBe(0)
    }
  },
)

test('a layer shows in its time only, also where the picture of a video begins late', async () => {
  const layer = { kind: 'box', y: 0.5, width: 0.4, start: 0.5, duration: 1 }
  const areas = await areasOf({ layers: [layer] }, { begin: 0.1 })
  const shown = [...areas.keys()].filter((index) => areas[index])
  // Frame 12 is at 0.1 + 12/30 = 0.5 seconds and is the first to show. Frame 42 would be at 1.5,
  // the end, which no longer belongs to the layer.
  expect([shown[0], shown.at(-1), shown.length]).toEqual([12, 41, 30])
})

// The last column is what shows after 0.2 seconds, at 0.784 of the way. Upright, the layer's left
// is at the top: 80 + 0.784 × 40 is about 111. Upside down it is on the right: 70 - 31 = 39. The
// shadow makes the picture wider than the layer, whose own 40 pixels still run from 30, to 61.
test.each([
  ['upright', { rotation: 90 }, { x: 40, y: 80, width: 20, height: 40 }, [40, 80, 60, 111]],
  ['upside down', { rotation: 180 }, PICTURE, [39, 90, 70, 110]],
  ['with a shadow', {}, { x: 20, y: 80, width: 60, height: 40 }, [20, 80, 61, 120]],
])(
  'a layer is revealed from its own left, and then shows whole: %s',
  async (_, look, picture, half) => {
    const layer = { kind: 'box', y: 0.5, width: 0.4, effectIn: 'reveal', ...look }
    const areas = await areasOf({ layers: [layer] }, { picture })
    const { x, y, width, height } = picture
    expect([areas[6], areas[15]]).toEqual([half, [x, y, x + width, y + height]])
  },
)

test('a layer may come in one way and go in another', async () => {
  const time = { start: 0.5, duration: 1.5, effectIn: 'zoom', effectOut: 'slide-left' }
  const areas = await areasOf({ layers: [{ kind: 'box', y: 0.5, width: 0.4, ...time }] })
  // The same two moments as in the table above, here with the place of the zoom and then that of
  // the slide.
  expect([areas[21], areas[54]]).toEqual([
    [32, 91, 69, 109],
    [22, 90, 62, 110],
  ])
})

/** The texts of what the page is to draw. */
const drawn = (config: Record<string, unknown>) =>
  freeformEffect
    .resolveLayers(config)
    .flatMap((drawing) => mergeFreeformConfig(drawing.config).layers.map((layer) => layer.text))

const text = { text: 'Sale' }
// Blank text and an image without a picture are dropped, while a box stays and has an empty text.
// Of ten layers eight are kept.
test.each([
  ['no settings', null, ['Tiêu đề của bạn', 'Dòng phụ ngắn gọn']],
  ['layers that show nothing', [{ text: ' ' }, { kind: 'image' }, { kind: 'box' }], ['']],
  ['what is no layer', [null, 7, text], ['Sale']],
  ['too many layers', Array(10).fill(text), Array(8).fill('Sale')],
  ['a layer that starts when the title ends', [{ text: 'Late', start: 5 }, text], ['Sale']],
])('the page draws only what will be seen: %s', (_, layers, texts) => {
  expect(drawn({ layers })).toEqual(texts)
})

test('the texts of a video take the place of those of the layers', () => {
  const layers = [{ id: 'a', ...text }, { id: 'b' }, text]
  // An empty text removes its layer, and a value that is not a string leaves the layer its own.
  expect(drawn({ layers, texts: '{"a":"","b":"New","layer-2":7}' })).toEqual(['New', 'Sale'])
  // Broken JSON counts as no texts at all; `b` then has nothing to show.
  expect(drawn({ layers, texts: '{"a":' })).toEqual(['Sale', 'Sale'])
})

test('a layer that looks the same in two videos needs one picture', () => {
  const [one, other] = [
    { id: 'a', duration: 1 },
    { id: 'b', name: 'Title', effectIn: 'pop' },
  ].map((layer) => freeformEffect.resolveLayers({ layers: [{ ...layer, ...text }], texts: '{}' }))
  // Id, name, times and effects are set to fixed values in a drawing, so only what can be seen
  // tells two apart.
  expect(one).toEqual(other)
})

test('a title without layers leaves the video as it is', async () => {
  expect((await areasOf({ layers: [] })).every((area) => area === null)).toBe(true)
})
