/*
 * Tests the speaker against a small made-up model whose speakers have known pitches, so the pitch
 * of a sound tells who has read it. `install` puts that model in a fresh folder and lists its
 * files as published, and `start` makes a speaker on that folder with a mocked eSpeak. Several
 * speakers started in one test share the folder, which shows what is kept between runs. The
 * fixture program `dist/fixtures/models.mjs` has to be built before.
 */
import { createHash } from 'node:crypto'
import { mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { AI_SPEECH } from '../common/aiSpeech'
import { pitchOf } from '../common/sound'
import type { Speak, SpokenVoice } from '../common/speaker'
import { designedVoice, SAMPLE_VOICES, sampleVoice } from '../common/spokenVoices'
import publishedFiles from '../resources/publishedFiles.json'
import { removeFolder } from '../tests/support/removeFolder'
import { standInVoice, writeFiles } from '../tests/support/standInVoice'
import { publicModelState } from './lib/assets/publicModels'
import { makeSpeaker } from './modelSpeaker'

// Begins empty, so no model counts as published until `install` adds its files to this same
// object.
vi.mock('../resources/publishedFiles.json', () => ({ default: {} }))

/**
 * In hertz: the first five lie between 190 and 260, the last five between 95 and 150.
 */
const PITCHES = [190, 215, 205, 260, 230, 130, 95, 115, 150, 105]
const espeak = vi.fn<Speak>(async () => new TextEncoder().encode('eSpeak'))

let assetsDir: string
let started: ReturnType<typeof makeSpeaker>[]
beforeEach(async () => {
  espeak.mockClear()
  started = []
  assetsDir = await mkdtemp(join(tmpdir(), 'quorvane-voices-'))
  // Vitest runs the returned function after each test. The speakers stop first, so none still uses
  // the folder when it is removed.
  return async () => {
    for (const speaker of started) await speaker.stop()
    await removeFolder(assetsDir)
  }
})

/** Puts a model where the application would download it, as if it was the published one. */
function install(pitches: number[]) {
  const files = { ...standInVoice(pitches), LICENSE: Buffer.from('Be honest.') }
  writeFiles(join(assetsDir, 'voices'), files)
  for (const [name, content] of Object.entries(files)) {
    // Hash and size are taken from the very files just written, so they match what is published.
    const sha256 = createHash('sha256').update(content).digest('hex')
    const published = { sha256, bytes: content.length }
    Object.assign(publishedFiles, { [`/models/voices/supertonic-3/${name}`]: published })
  }
}

/**
 * Nothing here creates `shipped`, so a model can only come from `install`.
 */
const folders = () => ({ assetsDir, resourcesDir: join(assetsDir, 'shipped') })

function start() {
  const models = join(import.meta.dirname, '../dist/fixtures/models.mjs')
  const speaker = makeSpeaker(folders(), { models, espeak })
  started.push(speaker)
  // Leaves `isReal` out, so eSpeak may step in; tests that promise a real voice call `speak`
  // themselves.
  const say = (text: string, voice: SpokenVoice, signal?: AbortSignal) =>
    speaker.speak({ text, voice, language: 'vi', speed: 1 }, signal)
  const castOfSamples = () =>
    Promise.all(SAMPLE_VOICES.map((sample) => speaker.readerOf(sampleVoice(sample))))
  return { ...speaker, say, castOfSamples }
}

const text = 'Xin chào các bạn'
const woman = designedVoice('Female')

test('a model that comes while the application runs reads from then on, each voice by the nearest speaker', async () => {
  const { say, readerOf, castOfSamples } = start()
  expect(await readerOf(woman)).toBeUndefined()
  expect(String(Buffer.from(await say(text, woman)))).toBe('eSpeak')

  install(PITCHES)
  const cast = [4, 7, 1, 6, 2, 3].map((speaker) => `supertonic-3-${speaker}`)
  expect(await castOfSamples()).toEqual(cast)
  for (const [voice, pitchHz] of [
    [woman, 215],
    [designedVoice('Male, Teenager, High Pitch'), 150],
    [designedVoice('Male, Child'), 260],
    [sampleVoice({ id: 'na', name: '', instruct: 'Female, Child' }), 260],
  ] as const) {
    const sound = Buffer.from(await say(text, voice))
    // A precision of -1 allows a difference of less than 5 Hz, so 215 accepts 210.1 to 219.9 and
    // rules out the neighbour at 205.
    expect(await pitchOf(new Blob([sound]))).toBeCloseTo(pitchHz, -1)
    expect(sound.includes(AI_SPEECH)).toBe(true)
  }
  // The one call is from before the model was installed.
  expect(espeak).toHaveBeenCalledTimes(1)
})

test('the speakers are heard once, and anew where what is kept of them is damaged', async () => {
  install(PITCHES)
  const cast = await start().castOfSamples()
  const file = join(assetsDir, 'voices/supertonic-3-pitches.json')
  const heard = JSON.parse(await readFile(file, 'utf8'))
  // Still valid, but the first five pitches now read 230, 260, 205, 215, 190. A different cast
  // proves that the new speaker trusts the file and does not listen again.
  await writeFile(file, JSON.stringify([...heard.slice(0, 5).reverse(), ...heard.slice(5)]))
  expect(await start().castOfSamples()).not.toEqual(cast)
  // Cut off in the middle, this is no JSON, so the speakers are heard anew and the file is written
  // again.
  await writeFile(file, '[1, 2')
  expect(await start().castOfSamples()).toEqual(cast)
  expect(JSON.parse(await readFile(file, 'utf8'))).toEqual(heard)
})

test('where all speakers are silent, eSpeak reads what was not promised a real voice', async () => {
  install(PITCHES.map(() => 0))
  const { say, speak, castOfSamples, isReal } = start()
  // `isReal` is asked while the model still looks usable, so it answers true; the failure shows
  // when the speakers are heard.
  const promised = { text, voice: woman, language: 'vi', speed: 1, isReal: await isReal() } as const
  await expect(speak(promised)).rejects.toThrow('real voices')
  expect(await castOfSamples()).toEqual(SAMPLE_VOICES.map(() => undefined))
  expect(String(Buffer.from(await say(text, woman)))).toBe('eSpeak')
  // The failure is remembered outside the speaker, so the model's state reports it as well.
  expect(await publicModelState(folders(), 'voices')).toEqual({ status: 'unusable', bytes: 0 })
})

test('a text that is given up or can not be read fails, and the next one is read', async () => {
  install(PITCHES)
  const { say } = start()
  await say(text, woman)
  const quit = new AbortController()
  // Long enough to be still at work when the signal aborts, while `next` waits for its turn behind
  // it.
  const long = say(`${text}. `.repeat(2000), woman, quit.signal)
  const next = say(text, woman)
  setImmediate(() => quit.abort())
  await expect(long).rejects.toThrow()
  // The mocked eSpeak answers with 6 bytes, so this length must come from the model.
  expect((await next).length).toBeGreaterThan(1000)
  // A text the model can not read rejects and is not passed on to eSpeak.
  await expect(say('🎉…', woman)).rejects.toThrow()
  expect(espeak).not.toHaveBeenCalled()
})
