/*
 * Normalises generated hiss and recorded speech through the real services, then decodes the
 * results and measures their level. Together the two clips show that levelling keeps noise well
 * below speech. The services share one runtime, which is disposed of before the folder they use is
 * removed.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Layer, ManagedRuntime } from 'effect'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ffmpeg } from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { HardwareAccel } from '../../services/HardwareAccel'
import { TaskState } from '../../services/TaskState'
import { EncodedClips } from './EncodedClips'
import { normalizeVideo } from './normalize'

/**
 * The folder doesn't exist yet when this line runs, so the layer that needs its path is suspended
 * until the runtime is first used.
 */
const runtime = ManagedRuntime.make(
  Layer.mergeAll(
    ...([FfmpegRunner.layer, HardwareAccel.layer, TaskState.layer] as const),
    Layer.suspend(() => EncodedClips.layer(dir)),
  ).pipe(Layer.provide(installedFfmpeg)),
)

let dir: string
beforeAll(() => {
  dir = mkdtempSync(join(tmpdir(), 'loudness-'))
})
afterAll(async () => {
  await runtime.dispose()
  rmSync(dir, { recursive: true })
})

/** How loud a clip with this sound gets, in decibels. */
async function heard(name: string, sound: string[]) {
  const [input_path, output_path] = [join(dir, `${name}.mov`), join(dir, `${name}.mp4`)]
  // The colour has no end of its own, so the sound decides how long the clip is.
  await ffmpeg('-f', 'lavfi', '-i', 'color=s=64x64:r=30', ...sound, '-shortest', input_path)
  const size = { width: 64, height: 64 }
  const input = { input_path, output_path, ...size }
  const result = await runtime.runPromise(normalizeVideo('task', input, () => {}))
  expect(result).toMatchObject({ error: null })
  const samples = await ffmpeg('-i', output_path, '-ac', '1', '-f', 'f32le', '-')
  let energy = 0
  // Samples are floats of 4 bytes. The mean of their squares is the power: a mean of 0.001 gives
  // -30 dB.
  for (let at = 0; at < samples.length; at += 4) energy += samples.readFloatLE(at) ** 2
  return 10 * Math.log10(energy / (samples.length / 4))
}

const speech = join(import.meta.dirname, '../voice/speechThenTone.ogg')

test('the hiss of a clip in which nobody speaks stays far below speech', async () => {
  const stereo = ['-af', 'pan=stereo|c0=c0|c1=c0']
  // Even noise with a peak of 0.0173 has an effective value of 0.0173 / √3 = 0.01, hence -40 dB.
  // The most it may be raised is 10 dB, which gives the -30 dB expected below.
  const hiss = await heard('hiss', ['-f', 'lavfi', '-i', 'anoisesrc=a=0.0173:d=6', ...stereo]) // -40 dB
  // At 4 s the excerpt is long enough to be levelled; below 3 s it would be left as it is.
  const spoken = await heard('speech', ['-ss', '1', '-t', '4', '-i', speech, ...stereo])
  expect(hiss).toBeCloseTo(-30, 0)
  expect(spoken).toBeGreaterThan(hiss + 8)
})
