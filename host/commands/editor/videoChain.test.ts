/*
 * Renders short clips with FFmpeg through `placeLayers` and `buildVideoChain`, and compares the
 * raw pixels with what the preview's functions compute for the same moment. `clipOf` makes the
 * clip and `draw` turns it into frames. Movements are compared by the edges and brightness of a
 * white box, colour keying by the middle of coloured patches, and effects by single shades. The
 * numbers depend on each other: sources are 200x120, the size at which clips are drawn, so nothing
 * is scaled unless a movement does it.
 */
import { expect, test } from 'vitest'
import { clamp, NUMBERS } from '../../../common/arithmetic'
import type { ExportClip, ExportVisual } from '../../../common/editor'
import { animationAt, fadeAt, TRANSITION_KINDS } from '../../../common/editor/animations'
import { applyChromaKey } from '../../../common/editor/chroma'
import { MOTION_KINDS, motionAt } from '../../../common/editor/motions'
import { ffmpeg } from '../../../tests/support/clips'
import { editorClip } from './animations'
import { type Layer, placeLayers } from './layers'
import { buildVideoChain } from './videoChain'

// The page draws its preview by the functions of `common/editor/`. Here the video is compared with them.

const CANVAS = { width: 280, height: 480, fps: 30 }
/**
 * One second of video. A clip from 0.1 s to 0.9 s covers frames 3 to 26 of it.
 */
const FRAMES = 30
const START_SEC = 0.1

const clipOf = (visual: Partial<ExportVisual>, given: Partial<ExportClip> = {}): Layer['clip'] => ({
  kind: 'video',
  input_path: '',
  in_sec: 0,
  start_sec: START_SEC,
  duration_sec: 0.8,
  speed: 1,
  fade_in_sec: 0,
  fade_out_sec: 0,
  ...given,
  visual: {
    draw_w: 200,
    draw_h: 120,
    center_x: 140,
    center_y: 240,
    rotation_deg: 0,
    opacity: 1,
    z_order: 0,
    ...visual,
  },
})

/** The frames of a clip on a black canvas, from a source of FFmpeg. */
async function draw(clip: Layer['clip'], source: string, format: 'gray' | 'rgb24') {
  // A generated source has no file to seek in, so `input` ignores the second that it is asked for.
  const pictures: Layer['pictures'] = {
    input: () => ['-f', 'lavfi', '-i', source],
    track: null,
    mayBeClear: true,
    speed: 1,
    isStill: false,
  }
  const placed = placeLayers([{ clip, pictures }], CANVAS.fps)
  const { inputs, filters } = buildVideoChain(placed, CANVAS, { first: 0, end: FRAMES })
  const output = ['-map', '[out]', '-f', 'rawvideo', '-pix_fmt', format, '-']
  const pixels = await ffmpeg(...inputs.flat(), '-filter_complex', filters.join(';'), ...output)
  // Raw video has no headers, so an equal share of the bytes is one frame: 280 * 480 = 134400 for
  // gray, three times that for rgb24.
  const size = pixels.length / FRAMES
  return Array.from({ length: FRAMES }, (_, frame) =>
    pixels.subarray(frame * size, (frame + 1) * size),
  )
}

/** The edges of what is brighter than this: left, top, right and bottom. */
function brightArea(frame: Buffer, least: number) {
  // Expects one byte per pixel, so the index gives column and row. Right and bottom are one past
  // the last bright pixel, like the edges of a box. If nothing is bright enough, the edges are
  // infinite and the comparison fails.
  const [xs, ys]: [number[], number[]] = [[], []]
  for (const [at, brightness] of frame.entries()) {
    if (brightness < least) continue
    xs.push(at % CANVAS.width)
    ys.push(Math.floor(at / CANVAS.width))
  }
  return [Math.min(...xs), Math.min(...ys), Math.max(...xs) + 1, Math.max(...ys) + 1]
}

/** Where the preview has a box in the middle of a clip, and how opaque it is. */
function previewAt(clip: Layer['clip'], sec: number) {
  // `sec` counts from the start of the clip, not of the video. The box is 100x60 in the middle of
  // a 200x120 picture, so it shares the picture's centre and scales about it.
  const shown = editorClip(clip)
  const { dx, dy, scale } = animationAt(NUMBERS, shown, sec)
  const motion = motionAt(NUMBERS, shown, sec, { width: 200, height: 120 })
  const [x, y] = [140 + dx * CANVAS.width + motion.dx, 240 + dy * CANVAS.height + motion.dy]
  const [width, height] = [100, 60].map((size) => size * scale * motion.scale) as [number, number]
  const edges = [x - width / 2, y - height / 2, x + width / 2, y + height / 2]
  // Sides alternate between x and y, so odd ones are limited by the height. What leaves the canvas
  // can't be found in the video either.
  const onCanvas = edges.map((edge, side) =>
    clamp(edge, 0, side % 2 ? CANVAS.height : CANVAS.width),
  )
  return { edges: onCanvas, opacity: fadeAt(shown, sec) }
}

/**
 * Each kind of transition is tried as entrance and exit at once. Their 0.3 s and 0.4 s fit into
 * the 0.8 s of the clip without touching.
 */
const moves: [name: string, looks: Partial<ExportVisual>][] = [
  ...MOTION_KINDS.map((kind): [string, Partial<ExportVisual>] => [
    kind,
    { motion: { kind, intensity: 0.8 } },
  ]),
  ...TRANSITION_KINDS.map((kind): [string, Partial<ExportVisual>] => [
    kind,
    { transition: { kind, duration_sec: 0.3 }, exit: { kind, duration_sec: 0.4 } },
  ]),
]

test.each(moves)('a clip moves in the video as in the preview: %s', async (_, looks) => {
  const clip = clipOf(looks, { fade_in_sec: 0.2 })
  // The box starts at 50:30, which centres it. The black around it can't be told from the canvas,
  // so only the box is measured.
  const box = 'color=black:s=200x120:r=30,drawbox=50:30:100:60:white:fill'
  const frames = await draw(clip, box, 'gray')
  // Leaves out frame 3, the first of the clip, and ends with its last, frame 26.
  for (let index = 4; index < 27; index++) {
    const { edges, opacity } = previewAt(clip, index / CANVAS.fps - START_SEC)
    const [left = 0, top = 0, right = 0, bottom = 0] = edges
    // With up to 3 pixels of tolerance, so small a rest would prove little.
    if (right - left < 6 || bottom - top < 6) continue
    const frame = frames[index] ?? Buffer.of()
    const [x, y] = [(left + right) / 2, (top + bottom) / 2].map(Math.floor) as [number, number]
    const brightness = (frame[y * CANVAS.width + x] ?? 0) / 255
    expect(brightness, `frame ${index}`).toBeCloseTo(opacity, 1)
    // Half the brightness that the box should have: at an opacity of 0.5 it is about 128, and
    // pixels count from 64. A blurred edge is thus found near its middle.
    const seen = brightArea(frame, 128 * opacity)
    const misses = seen.map((edge, side) => Math.abs(edge - (edges[side] ?? 0)))
    expect(Math.max(...misses), `pixels in frame ${index}`).toBeLessThan(3)
  }
})

/**
 * The first patch is the key colour itself, #00d400.
 */
const PATCHES = [
  [0, 212, 0],
  [0, 150, 20],
  [90, 200, 80],
  [255, 255, 255],
  [200, 130, 100],
]

test.each([1, 0.5])('a colour vanishes in the video as in the preview: %d', async (opacity) => {
  const chroma = { color: '#00d400', similarity: 0.12, blend: 0.2 }
  const colours = PATCHES.map((patch) => `0x${Buffer.from(patch).toString('hex')}`)
  // Five patches of 40 pixels side by side make up the 200 of the clip.
  const patches = colours.map((colour, index) => `color=${colour}:s=40x120:r=30[${index}]`)
  const all = colours.map((_, index) => `[${index}]`).join('')
  const source = `${patches.join(';')};${all}hstack=5,format=rgba,colorchannelmixer=aa=${opacity}`
  // The fifth frame, number 4, is safely inside the clip, which begins with frame 3.
  const [, , , , frame = Buffer.of()] = await draw(clipOf({ chroma }), source, 'rgb24')

  // The preview's function works on RGBA and lowers the alpha in place, so the source's opacity
  // goes in as the alpha to begin with.
  const pixels = new Uint8ClampedArray(PATCHES.flatMap((patch) => [...patch, 255 * opacity]))
  applyChromaKey(pixels, chroma)
  const shown = PATCHES.map((_, index) => {
    // The clip's left edge is at 140 - 100 = 40, so 60 is the middle of the first patch. Row 240
    // is the middle of the clip.
    const at = 3 * (240 * CANVAS.width + 60 + 40 * index)
    return [...frame.subarray(at, at + 3)]
  })
  // On black, a colour is dimmed by its alpha. A precision of -1 allows a difference of less than
  // 5.
  const expected = PATCHES.map((patch, index) =>
    patch.map((part) => expect.closeTo((part * (pixels[4 * index + 3] ?? 0)) / 255, -1)),
  )
  expect(shown).toEqual(expected)
})

test('a vignette is darkest in the corners, and grain leaves a picture as bright as it was', async () => {
  const drawWith = async (kind: 'vignette' | 'grain', colour: string) => {
    const clip = clipOf({ fx: { kind, intensity: 0.5 } })
    const [, , , , frame = Buffer.of()] = await draw(clip, `color=${colour}:s=200x120:r=30`, 'gray')
    // Takes positions within the clip, whose top left corner is at 40, 180 on the canvas.
    return (x: number, y: number) => frame[(y + 180) * CANVAS.width + x + 40] ?? 0
  }
  const dark = await drawWith('vignette', 'white')
  // The centre, halfway to the corner, and nine tenths of the way.
  const shades = [dark(100, 60), dark(150, 90), dark(190, 114)]
  expect(shades).toEqual([255, 230, 163].map((shade) => expect.closeTo(shade, -1)))

  const grainy = await drawWith('grain', 'gray')
  // The mean shows that grain doesn't shift the brightness. The least and the greatest shade show
  // that there is grain at all.
  const noise = Array.from({ length: 200 * 120 }, (_, at) => grainy(at % 200, Math.floor(at / 200)))
  const mean = noise.reduce((sum, shade) => sum + shade, 0) / noise.length
  const range = [Math.min(...noise), mean, Math.max(...noise)]
  expect(range).toEqual([114, 128, 142].map((shade) => expect.closeTo(shade, -1)))
})
