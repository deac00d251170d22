/*
 * Runs the real FFmpeg on a generated red frame to check that pictureFilter brings differently
 * stored pictures to the same colours. Each case first converts the frame to its stored form, then
 * applies the filter chosen from what coloursOf makes of the stream's fields, and at last reads
 * the result back as RGB. It needs an ffmpeg on the path.
 */
import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import { coloursOf } from '../../lib/media/colours'
import { pictureFilter } from './pictureArgs'

const marked = (matrix: string, transfer = matrix, range = 'tv') =>
  `setparams=colorspace=${matrix}:color_primaries=bt709:color_trc=${transfer}:range=${range}`
const toHdr =
  'zscale=t=linear:npl=203,format=gbrpf32le,zscale=p=bt2020:t=arib-std-b67:m=bt2020nc:npl=203'

/** Each picture shows the same red, but stores it in another way. */
test.each([
  ['small, without a mark', 'scale=out_color_matrix=bt601', { height: 64 }],
  ['large, without a mark', 'scale=out_color_matrix=bt709', { height: 1280 }],
  [
    'of old television',
    `scale=out_color_matrix=bt601,${marked('smpte170m')}`,
    { height: 1280, color_space: 'smpte170m' },
  ],
  [
    'in the full range of a phone',
    'scale=out_color_matrix=bt709:out_range=pc,format=yuvj420p',
    { height: 1280, pix_fmt: 'yuvj420p' },
  ],
  [
    'in the richer colours of a newer phone',
    `scale=out_color_matrix=bt709:out_range=tv,format=yuv420p,${marked('bt709')},${toHdr}:r=tv,format=yuv420p10le`,
    { height: 1280, color_space: 'bt2020nc', color_transfer: 'arib-std-b67' },
  ],
])('a red picture %s stays red', (_, stored, video) => {
  const colours = coloursOf(video)
  const filter = pictureFilter(colours, { width: 36, height: 64, fps: 30 }, colours.isHdr)
  // Averages the frame into one pixel, so stdout holds just its red, green and blue bytes. Source
  // and frame are both 36x64, so no black bars darken the average.
  const shown = 'scale=1:1:flags=area:in_color_matrix=bt709,format=rgb24'
  const [red = 0, green, blue] = execFileSync('ffmpeg', [
    ...['-v', 'error', '-f', 'lavfi', '-i', 'color=0xc01010:s=36x64:r=30,format=gbrp'],
    ...['-vf', `${stored},${filter},${shown}`, '-frames:v', '1', '-f', 'rawvideo', '-'],
  ])
  // Red is 192 in the source, so 181 to 203 pass.
  expect(Math.abs(red - 0xc0)).toBeLessThan(12)
  expect(green).toBeLessThan(0x1c)
  expect(blue).toBeLessThan(0x1c)
})
