import { expect, test } from 'vitest'
import { ffmpeg } from '../../../tests/support/clips'
import { freeformEffect } from './freeform'

const WIDTH = 100
const HEIGHT = 200

/** A white layer of 40×20 pixels in the middle. */
const LAYER = `color=white:s=40x20,format=rgba,pad=${WIDTH}:${HEIGHT}:30:90:black@0`

/** Where the layer is in each picture, as left, top, right and bottom; null where nothing shows. */
async function areasOf(config: Record<string, unknown>, { fps = 30, begin = 0 } = {}) {
  const frames = await ffmpeg(
    ...['-f', 'lavfi', '-i', `color=black:s=${WIDTH}x${HEIGHT}:r=${fps}:d=3`],
    ...['-f', 'lavfi', '-i', `${LAYER},trim=end_frame=1,settb=1/30`],
    ...[
      '-filter_complex',
      `[0:v]setpts=PTS+${begin}/TB[bg];${freeformEffect.buildFilter(WIDTH, HEIGHT, config)}`,
      '-map',
      '[v]',
    ],
    ...['-fps_mode', 'passthrough', '-f', 'rawvideo', '-pix_fmt', 'gray', '-'],
  )
  const size = WIDTH * HEIGHT
  return Array.from({ length: frames.length / size }, (_, index) => {
    const xs: number[] = []
    const ys: number[] = []
    for (const [at, brightness] of frames.subarray(index * size, (index + 1) * size).entries()) {
      if (brightness < 30) continue
      xs.push(at % WIDTH)
      ys.push(Math.floor(at / WIDTH))
    }
    if (xs.length === 0) return null
    return [Math.min(...xs), Math.min(...ys), Math.max(...xs) + 1, Math.max(...ys) + 1]
  })
}

const IN_PLACE = [30, 90, 70, 110]

/** 0.2 of the 0.5 seconds in which it comes, a layer has gone 0.784 of its way. */
test.each([
  ['none', IN_PLACE],
  ['fade', IN_PLACE],
  ['slide-left', [22, 90, 62, 110]],
  ['slide-right', [36, 90, 76, 110]],
  ['slide-up', [30, 104, 70, 124]],
  ['slide-down', [30, 74, 70, 94]],
  ['zoom', [31, 90, 67, 108]],
  ['pop', [28, 90, 70, 110]], // beyond its size
  ['reveal', [30, 90, 60, 110]],
])('a layer comes and goes in the same way: %s', async (effect, onItsWay) => {
  const time = { start: 0.5, duration: 1.5, effectIn: effect, effectOut: effect }
  const areas = await areasOf({ layers: [{ kind: 'box', y: 0.5, width: 0.4, ...time }] })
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
    const shown = areas.slice(0, 12).filter((area) => area !== null)
    const lefts = shown.map(([left = 0]) => -left)
    const rights = shown.map(([, , right = 0]) => right)
    for (const edges of [lefts, rights]) {
      const waysBack = edges.map((edge, at) => Math.max(...edges.slice(0, at + 1)) - edge)
      expect(Math.max(...waysBack)).toBeLessThan(2) // places are even
    }
  },
)

test('a layer shows in its time only, also where the picture of a video begins late', async () => {
  const layer = { kind: 'box', y: 0.5, width: 0.4, start: 0.5, duration: 1 }
  const areas = await areasOf({ layers: [layer] }, { begin: 0.1 })
  const shown = [...areas.keys()].filter((index) => areas[index])
  expect([shown[0], shown.at(-1), shown.length]).toEqual([12, 42, 31])
})

test('a layer may come in one way and go in another', async () => {
  const time = { start: 0.5, duration: 1.5, effectIn: 'zoom', effectOut: 'slide-left' }
  const areas = await areasOf({ layers: [{ kind: 'box', y: 0.5, width: 0.4, ...time }] })
  expect([areas[21], areas[54]]).toEqual([
    [31, 90, 67, 108],
    [22, 90, 62, 110],
  ])
})

const text = { text: 'Sale' }
const layerStates = (config: Record<string, unknown>) => freeformEffect.resolveLayers(config)
test.each([
  ['no settings', null, ['layer-0', 'layer-1']],
  ['layers that show nothing', [{ text: ' ' }, { kind: 'image' }, { kind: 'box' }], ['layer-2']],
  ['what is no layer', [null, 7, text], ['layer-0']],
  ['too many layers', Array(10).fill(text), [0, 1, 2, 3, 4, 5, 6, 7].map((n) => `layer-${n}`)],
  ['a layer that starts when the title ends', [{ ...text, start: 5 }, text], ['layer-1']],
])('the page draws only what will be seen: %s', (_, layers, states) => {
  expect(layerStates({ layers })).toEqual(states)
})

test('the texts of a video take the place of those of the layers', () => {
  const layers = [{ id: 'a', ...text }, { id: 'b' }, text]
  const withTexts = (texts: unknown) => layerStates({ layers, texts })
  expect(withTexts('{"a":"","b":"New","layer-2":7}')).toEqual(['layer-1', 'layer-2'])
  expect(withTexts('{"a":')).toEqual(['layer-0', 'layer-2'])
})

test('a title without layers leaves the video as it is', async () => {
  expect((await areasOf({ layers: [] })).every((area) => area === null)).toBe(true)
})
