/*
 * Lays four subtitles over a black video with FFmpeg itself and reads back the brightness of
 * single points, one frame for each second. `writeSubtitles` makes the tracks and `withSubtitles`
 * the graph, which counts on the order of the inputs: the video is 0 and the tracks follow from 1.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { drawPng, ffmpeg } from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { withSubtitles, writeSubtitles } from './subtitles'

const runner = FfmpegRunner.layer.pipe(Layer.provide(installedFfmpeg))

let dir: string
beforeAll(async () => {
  dir = await mkdtemp(join(tmpdir(), 'subtitles-'))
})
afterAll(() => rm(dir, { recursive: true }))

const square = async (colour: string, format = 'rgba') =>
  (await drawPng(`color=${colour}:s=20x20,format=${format}`)).toString('base64')

const SIZE = 60
const SHADES: Record<number, string> = { 0: '.', 128: 'g', 255: 'W' }

/** What a black video shows at a point in each of its seconds. */
function shadesAt(frames: Buffer, x: number, y: number) {
  // Grey frames have one byte for each pixel, so a frame takes 3600. The point (5, 30) is byte
  // 1805 of each. A shade that `SHADES` lacks adds nothing to the text, which then comes out too
  // short.
  const first = y * SIZE + x
  return [...frames]
    .filter((_, at) => at % SIZE ** 2 === first)
    .map((shade) => SHADES[shade])
    .join('')
}

test('subtitles show in their time and place, the later ones above the earlier', async () => {
  const grey = await square('gray', 'rgb24')
  const white = await square('white')
  const subtitles = [
    { png_b64: grey, x: 0, y: 20, start_sec: 4, end_sec: 6 },
    { png_b64: grey, x: 0.4, y: 19.5, start_sec: 0, end_sec: 3 },
    { png_b64: white, x: 10, y: 20, start_sec: 2, end_sec: 5 },
    { png_b64: grey, x: -10, y: 50, start_sec: 75, end_sec: 145 }, // partly out of sight
  ]
  const tracks = await Effect.runPromise(
    writeSubtitles(subtitles, dir).pipe(Effect.provide(runner)),
  )
  const { graph, picture } = withSubtitles('[0:v]null[v]', tracks, 1)
  const frames = await ffmpeg(
    ...['-f', 'lavfi', '-i', `color=black:s=${SIZE}x${SIZE}:r=1:d=150`],
    ...tracks.flatMap(({ path }) => ['-f', 'apng', '-i', path]),
    ...['-filter_complex', graph, '-map', picture, '-f', 'rawvideo', '-pix_fmt', 'gray', '-'],
  )
  // The second subtitle joins the first on the lower track, as their times don't meet. The white
  // one overlaps both and goes above; the last overlaps none and goes below.
  expect(tracks).toHaveLength(2)

  const shown = (x: number, y: number) => shadesAt(frames, x, y)
  expect(shown(5, 30)).toBe('ggg.gg'.padEnd(150, '.'))
  expect(shown(15, 30)).toBe('ggWWWg'.padEnd(150, '.'))
  // From x -10 only the right half of the square is in the frame, up to x 9. It shows for 145 - 75
  // = 70 seconds.
  expect(shown(5, 55)).toBe('g'.repeat(70).padStart(145, '.').padEnd(150, '.'))
})
