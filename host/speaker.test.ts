/*
 * Runs the built speech program on short texts and judges the sound by its size and measured
 * pitch. `listen` turns a voice and a speed into seconds and hertz. `lengthOf` keeps voice and
 * speed fixed, so that a difference in bytes comes from the text.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { pitchOf } from '../common/sound'
import type { SpokenVoice } from '../common/speaker'
import { designedVoice } from '../common/spokenVoices'
import { clonedVoice } from '../service/voice/voices'
import { speakWith } from './speaker'

const speak = speakWith(join(import.meta.dirname, '../dist/fixtures/espeak.mjs'))

const text = 'Xin chào các bạn, hôm nay mình giới thiệu chiếc váy hè đang giảm giá.'
/**
 * The checks of speed divide one length by another, so this number cancels out there.
 */
const BYTES_PER_SEC = 44_100

async function listen(voice: Partial<SpokenVoice>, speed = 1) {
  const usual = { isFemale: true, isOld: false, pitchHz: 200 }
  const sound = await speak({ text, language: 'vi', voice: { ...usual, ...voice }, speed })
  const file = new Blob([sound as BlobPart])
  // Without a measurable pitch the 0 makes the ratio 0, which fails the lower bound.
  return { secs: file.size / BYTES_PER_SEC, pitchHz: (await pitchOf(file)) ?? 0 }
}

test('a voice is about as high and as fast as it is wanted', async () => {
  // A male voice at 260 Hz is above the limit for men, so it gets `f2`, with a pitch of 50 + 58 ×
  // log2(260 / 165), about 88.
  for (const [voice, pitchHz] of [
    [{ isFemale: false }, 95],
    [{ isFemale: false, isOld: true }, 120],
    [{ isFemale: false }, 260],
    [{ isOld: true }, 160],
    [{}, 280],
  ] as const) {
    const heard = await listen({ ...voice, pitchHz })
    expect(heard.pitchHz / pitchHz).toBeGreaterThan(0.85)
    expect(heard.pitchHz / pitchHz).toBeLessThan(1.15)
  }
  const { secs } = await listen({})
  expect((await listen({}, 2)).secs / secs).toBeCloseTo(0.5, 1)
  expect((await listen({}, 0.5)).secs / secs).toBeCloseTo(2, 0)
})

const lengthOf = async (text: string) => {
  const voice = { isFemale: true, isOld: false, pitchHz: 200 }
  return (await speak({ text, language: 'vi', voice, speed: 1 })).length
}

test('signs that markup is made of swallow no words', async () => {
  const [plain, marked] = await Promise.all(['giá', 'giá <hôm nay & ngày mai'].map(lengthOf))
  // If reading stopped at the `<`, both would be about equally long.
  expect(marked).toBeGreaterThan(2 * Number(plain))
})

test('what is written in short is read in full, and emoji are left out', async () => {
  const [short, full] = await Promise.all(
    ['#sale 🔥 199k', 'sale một trăm chín mươi chín nghìn'].map(lengthOf),
  )
  // Equal to the byte, so the emoji may not even leave a pause.
  expect(short).toBe(full)
  await expect(lengthOf('🔥🔥')).rejects.toThrow('nothing in the text')
})

test.each([
  ['Female, Elderly', true],
  ['Female, Elderly, Very Low Pitch', true],
  ['Female, Middle-aged, Very Low Pitch', true],
  ['Male, Young Adult, Very High Pitch', false],
])('a voice made like "%s" keeps its sex when it is cloned', async (instruct, isFemale) => {
  const voice = designedVoice(instruct)
  for (const speech of [
    { text, language: 'vi' },
    { text: 'Soft fabric that stays cool all day. Tap the cart now!', language: 'en' },
  ] as const) {
    const sound = await speak({ ...speech, voice, speed: 1 })
    // Only the sex is compared; the measured pitch may differ from the designed one.
    expect(await clonedVoice(new Blob([sound as BlobPart]))).toMatchObject({ isFemale })
  }
})
