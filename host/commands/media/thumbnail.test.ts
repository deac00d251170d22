/*
 * Draws a thumbnail of a tiny generated film with the installed FFmpeg, and reads its pixels back
 * to judge size and direction.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { afterAll, expect, test } from 'vitest'
import { turnRight } from '../../../scripts/sampleClips.mjs'
import { ffmpeg, x264 } from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { drawThumbnail } from './thumbnail'

const dir = mkdtempSync(join(tmpdir(), 'thumbnail-'))
afterAll(() => rmSync(dir, { recursive: true }))

test('a thumbnail is upright and small, also of a film that is over before its moment', async () => {
  const film = join(dir, 'film.mp4')
  // The left half is white and the right half black, so after the turn white is on top.
  const source = 'color=s=640x320:d=0.1,drawbox=w=iw/2:c=white:t=fill'
  await ffmpeg('-f', 'lavfi', '-i', source, ...x264, film)
  turnRight(film)
  const services = Layer.provide(FfmpegRunner.layer, installedFfmpeg)
  // The film lasts 0.1 seconds, so the moment 2 is brought back to about 0.05.
  const picture = await Effect.runPromise(Effect.provide(drawThumbnail(film, 2), services))
  const jpeg = join(dir, 'film.jpg')
  writeFileSync(jpeg, picture)
  const greys = await ffmpeg('-i', jpeg, '-pix_fmt', 'gray', '-f', 'rawvideo', '-')
  // 640x320 shrinks by 0.4 to 256x128, which is 128x256 when upright, with one byte per pixel.
  expect(greys).toHaveLength(128 * 256)
  expect([greys[0], greys.at(-1)]).toEqual([expect.closeTo(255, -1), expect.closeTo(0, -1)])
})
