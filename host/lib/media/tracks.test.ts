/*
 * Has the real `ffmpeg` make one-second clips in a temporary folder, then checks the lengths that
 * `readTracks` finds in them.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readTracks } from './tracks'

let dir: string
const clip = (name: string) => join(dir, name)
const ffmpeg = (...args: string[]) => execFileSync('ffmpeg', ['-v', 'error', ...args])
beforeAll(() => {
  dir = mkdtempSync(join(tmpdir(), 'tracks-'))
  const input = ['-f', 'lavfi', '-i', 'testsrc=s=32x32:r=10:d=1']
  ffmpeg(...input, '-bf', '0', clip('simple.mp4'))
  // Two B-frames in a row, forced by `b-adapt=0`, store the pictures in another order than they
  // are shown in.
  ffmpeg(...input, '-bf', '2', '-x264-params', 'b-adapt=0', clip('out of order.mp4'))
  // Copying can't begin between key frames, so earlier pictures stay in the file: 1 - 0.4 leaves
  // 0.6 s shown.
  ffmpeg('-ss', '0.4', '-i', clip('simple.mp4'), '-c', 'copy', clip('trimmed.mp4'))
})
afterAll(() => rmSync(dir, { recursive: true }))

test.each([
  ['simple.mp4', 1],
  ['out of order.mp4', 1],
  ['trimmed.mp4', 0.6], // holds the first pictures still, without showing them
])('%s lasts %d s', async (name, pictureSecs) => {
  expect(await readTracks(clip(name))).toEqual({ pictureSecs, soundSecs: null })
})
