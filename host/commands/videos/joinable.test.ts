/*
 * Makes three real files with FFmpeg, each from the one before, and checks which of them is
 * described as joinable. The source comes from a plain encode, the clip from the arguments for
 * normalising, and the trimmed file from a copy of that clip. It needs FFmpeg to be installed.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { SOFTWARE } from '../../services/HardwareAccel'
import { buildVideoNormalizeArgs, describeSource } from './normalizeArgs'

let dir: string
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'joinable-'))
})
afterEach(() => rmSync(dir, { recursive: true }))

/**
 * Throws when FFmpeg exits with an error, so a test stops at the step that failed.
 */
const ffmpeg = (...args: string[]) => execFileSync('ffmpeg', ['-v', 'error', ...args])

test('a normalised clip can be joined as it is, until another program trims it', async () => {
  const file = (name: string) => join(dir, `${name}.mp4`)
  const look = (name: string) =>
    FfmpegRunner.use((runner) => runner.inspect(file(name))).pipe(
      Effect.map((inspection) => describeSource(file(name), inspection)),
      Effect.provide(FfmpegRunner.layer.pipe(Layer.provide(installedFfmpeg))),
      Effect.runPromise,
    )
  // The split is possible because no argument here has a space in it; the path is passed
  // separately, as it may have one.
  ffmpeg(...'-f lavfi -i testsrc=s=64x64:r=30:d=1'.split(' '), file('source'))
  const source = await look('source')
  const format = { width: 64, height: 64, fps: 30 }
  const encoding = { encoder: SOFTWARE, hwDecode: false, toneMap: false, levelling: null, format }
  ffmpeg(...buildVideoNormalizeArgs(source, encoding), file('clip'))
  // Copying packets can't cut between keyframes as encoding can, so the trimmed file no longer
  // begins the way the encoder left it, though its codec and size are the same.
  ffmpeg('-ss', '0.4', '-i', file('clip'), '-c', 'copy', file('trimmed'))

  expect(source.isJoinable).toBe(false)
  expect(await look('clip')).toMatchObject({ isJoinable: true })
  expect(await look('trimmed')).toMatchObject({ isJoinable: false })
})
