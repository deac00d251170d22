/*
 * Runs the speech jobs on recordings that FFmpeg makes or converts, and the loudness rules on
 * samples made by hand. The tests of the jobs write to the same `wavPath`, so they must run one
 * after another, and those that recognise words also need the model files under `resources`.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ffmpeg } from '../../../tests/support/clips'
import { firstAtItsSound, isOverMusic } from './loudness'
import { speechJobs } from './speechJobs'

const resources = join(import.meta.dirname, '../../../resources/models')
const model = {
  folder: join(resources, 'stt-vi/v1'),
  files: {
    encoder: 'encoder.int8.onnx',
    decoder: 'decoder.onnx',
    joiner: 'joiner.int8.onnx',
    tokens: 'tokens.txt',
  },
}

let folder: string
let wavPath: string
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-speech-'))
  wavPath = join(folder, 'beeps.wav')
})
afterAll(() => rm(folder, { recursive: true }))

/** Makes a recording in which a sound begins half a second after each second, and lasts 0.6 s. */
const recordBeeps = (secs: number) => {
  // The second factor is on from 0.5 to 1.1, from 1.5 to 2.1 and so on. Alone it would also be on
  // from 0 to 0.1, which the first factor mutes.
  const isOn = 'gte(t,0.5)*lt(mod(t+0.5,1),0.6)'
  const source = `aevalsrc='0.5*sin(2*PI*440*t)*${isOn}':s=16000:d=${secs}`
  return ffmpeg('-f', 'lavfi', '-i', source, wavPath)
}

test('a long recording is heard in pieces, each word once and at its time', async () => {
  await recordBeeps(100)
  const { segments } = await speechJobs.transcribeSegments({ wavPath, model })
  const starts = segments.flatMap(({ words = [] }) => words.map(({ startSec }) => startSec))
  // Longer than the 30 s that go to the recogniser at once, so a beep lost or doubled where two
  // pieces meet would change this count.
  expect(starts).toHaveLength(100)
  for (const [second, start] of starts.entries()) expect(start).toBeCloseTo(second + 0.5, 1)
})

test('an analysis tells the loudness', async () => {
  await recordBeeps(1.99)
  const { rms, durationSec, tokens } = await speechJobs.analyze({ wavPath, model })
  // At 16,000 samples a second a value covers 320 of them: 31,840 / 320 is 99.5, and the half has
  // no value.
  expect(rms).toHaveLength(99)
  // Value 24 covers 0.48 to 0.5 s, just before the first beep, and value 25 its first 0.02 s. A
  // sine's RMS is its peak divided by the square root of two.
  expect(rms.slice(24, 26)).toEqual([0, expect.closeTo(0.5 / Math.SQRT2, 2)])
  expect([durationSec, tokens.length]).toEqual([1.99, 2])
})

test('speech is told from a tone, and ends with the recording', async () => {
  const recording = join(import.meta.dirname, 'speechThenTone.ogg')
  const speechIn = async (secs: number) => {
    await ffmpeg('-i', recording, '-t', String(secs), '-ar', '16000', wavPath)
    return await speechJobs.detectSpeech(wavPath)
  }
  const near = (secs: number): number => expect.closeTo(secs, 1)
  expect(await speechIn(6)).toEqual([
    { startSec: near(1.05), endSec: near(2) },
    { startSec: near(2.1), endSec: near(3.85) },
  ])
  // This cut falls within the second span, so the silence that the job adds must not count as
  // speech.
  expect((await speechIn(3)).at(-1)?.endSec).toBeLessThanOrEqual(3)
})

/** Two seconds with a sound from this one on, over a quieter one. */
const soundFrom = (sec: number, background = 0) =>
  Float32Array.from({ length: 200 }, (_, at) => (at >= 100 * sec ? 0.5 : background))

/**
 * Sounds from 0.5 to 0.8 s and from 1.9 s on, with a pause between them.
 */
const twoSounds = soundFrom(1.9).fill(0.5, 50, 80)

test.each<[what: string, times: number[], samples: Float32Array, expected: number[]]>([
  ['moves to the first sound', [0, 1.2, 1.5], soundFrom(1), [1, 1.2, 1.5]],
  ['moves to the next word where music plays', [0, 1.2], soundFrom(0), [0.8, 1.2]],
  ['moves to its own sound, also before a pause', [0, 1.9], twoSounds, [0.5, 1.9]],
  ['moves also where it is alone', [0], soundFrom(1, 0.01), [1]],
  ['stays where it is said at once', [0.04, 0.3], soundFrom(0), [0.04, 0.3]],
  ['stays where its time is known', [0.7, 1.9], soundFrom(1), [0.7, 1.9]],
])('the first word of a piece %s', (_, times, samples, expected) => {
  // At 100 samples a second a loudness value covers two samples. Where sound goes on from 0 to the
  // next word at 1.2, the first lands 0.4 s before it, at 0.8.
  const moved = firstAtItsSound(times, samples, 100)
  expect(moved).toEqual(expected.map((time): number => expect.closeTo(time, 5)))
})

test('a song is told from somebody who speaks', () => {
  /** Words of 0.4 s, each after 0.1 s, over something that is as loud as this. */
  const wordsOver = (background: number) =>
    Float32Array.from({ length: 16_000 }, (_, at) => (at % 800 < 160 ? 0 : 0.5) + background)
  const isSong = (samples: Float32Array) =>
    isOverMusic(samples, 1600, [
      { startSec: 0, endSec: 4 },
      { startSec: 5, endSec: 10 },
    ])
  // A fifth of the time lies between words, so the 8% mark shows the background. With 0.02 it
  // stays under a tenth of the loud 0.52; with 0.2 it is over a tenth of 0.7.
  expect([0, 0.02, 0.2].map((background) => isSong(wordsOver(background)))).toEqual([
    ...[false, false, true],
  ])
  // Without spans the range is empty, and 0 is not above 0.
  expect(isOverMusic(wordsOver(0.2), 1600, [])).toBe(false)
})
