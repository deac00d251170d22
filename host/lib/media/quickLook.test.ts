/*
 * Encodes short clips with FFmpeg into a temporary folder and reads them by their own index. The
 * first test compares the quick answer with what `ffprobe` tells of the same clip; the second
 * checks which files the fuller look accepts. Both need `ffmpeg` and `ffprobe` to be installed.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { turnRight } from '../../../scripts/sampleClips.mjs'
import { parseProbeResult } from './probeResult'
import { fullLook, quickLook } from './quickLook'

let dir: string
beforeAll(() => {
  dir = mkdtempSync(join(tmpdir(), 'look-'))
})
afterAll(() => rmSync(dir, { recursive: true }))

const sound = ['-f', 'lavfi', '-i', 'sine=d=0.5']
/**
 * Non-square pixels enlarge one side: 4/3 makes 96x64 show as 128x64, and 8/9 makes it 96x72.
 */
const widePixels = ['-vf', 'setsar=4/3']
const tallPixels = ['-vf', 'setsar=8/9']

/**
 * Left to itself, FFmpeg would keep only the larger picture. Mapping both puts the small one
 * first, and that is the one both readers must pick.
 */
const larger = ['-f', 'lavfi', '-i', 'testsrc=s=192x128:r=30:d=0.5']
const both = '-map 0 -map 1 -disposition:0 default -disposition:1 default'.split(' ')

const h264 = ['-c:v', 'libx264', '-pix_fmt', 'yuv420p']

test.each([
  ['turned.mp4', [...sound, ...widePixels, ...h264]],
  ['full range.mov', [...sound, ...tallPixels, '-c:v', 'libx264', '-pix_fmt', 'yuvj420p']],
  ['two pictures.mp4', [...larger, ...both, ...h264]],
  ['late.mkv', [...sound, ...widePixels, ...h264, '-c:a', 'aac', '-output_ts_offset', '5']],
  ['silent.mov', ['-c:v', 'libx265', '-pix_fmt', 'yuv420p10le', '-tag:v', 'hvc1']],
])('tells the same of a usual video as FFmpeg: %s', async (name, args) => {
  const path = join(dir, name)
  const picture = ['-f', 'lavfi', '-i', 'testsrc=s=96x64:r=30000/1001:d=0.5']
  execFileSync('ffmpeg', ['-v', 'error', ...picture, ...args, path], { stdio: 'ignore' })
  if (name.startsWith('turned')) turnRight(path)

  const show = ['-v', 'quiet', '-print_format', 'json', '-show_format', '-show_streams', path]
  const seen = parseProbeResult(path, JSON.parse(execFileSync('ffprobe', show).toString()))
  // A precision of 1 allows a difference below 0.05. Where `ffprobe` gives the video track no
  // length of its own, the length of the whole file stands in.
  expect(await quickLook(path)).toEqual({
    ...seen,
    fps: expect.closeTo(seen.fps ?? 0, 1),
    duration_secs: expect.closeTo(seen.duration_secs, 1),
    picture_secs: expect.closeTo(seen.picture_secs ?? seen.duration_secs, 1),
  })
})

test('knows when a picture ends, unless the index may not tell it', async () => {
  const file = (name: string) => join(dir, `${name}.mp4`)
  const ffmpeg = (...args: string[]) => execFileSync('ffmpeg', ['-v', 'error', ...args])
  const inputs = ['-f', 'lavfi', '-i', 'testsrc=s=64x64:r=10:d=1', '-f', 'lavfi', '-i', 'sine=d=2']
  // A key picture every 5, so every half second: a copy from 0.3 has to start at the picture at 0
  // and hide those before the cut.
  const x264 = ['-c:v', 'libx264', '-pix_fmt', 'yuv420p', '-g', '5']
  // With the index in front, cutting off the last 1000 bytes leaves it readable, and only the
  // sizes in the file show that something is gone. This clip must come first, as others are made
  // from it.
  ffmpeg(...inputs, ...x264, '-movflags', '+faststart', file('whole'))
  ffmpeg(...inputs, ...x264, '-color_trc', 'smpte2084', file('bright'))
  ffmpeg('-ss', '0.3', '-i', file('whole'), '-c', 'copy', file('trimmed'))
  ffmpeg('-i', file('whole'), '-c', 'copy', '-movflags', 'frag_keyframe', file('in fragments'))
  writeFileSync(file('cut off'), readFileSync(file('whole')).subarray(0, -1000))

  expect(await fullLook(file('whole'))).toMatchObject({ pictureSecs: 1, endSecs: 2 })
  // The name goes into the comparison so that a failure tells which file it was.
  for (const name of ['bright', 'trimmed', 'in fragments', 'cut off']) {
    expect([name, await fullLook(file(name))]).toEqual([name, null])
  }
})
