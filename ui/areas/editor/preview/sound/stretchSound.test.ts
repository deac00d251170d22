/*
 * Checks the stretching with computed sounds, read through the portioning as playback does: a
 * steady tone shows pitch, loudness and smoothness, a short burst shows timing. Samples follow
 * from their absolute place, so reads may overlap or begin before zero.
 */
import { expect, test } from 'vitest'
import { DEFAULT_SAMPLE_RATE } from '../../../../../common/media'
import type { Stereo } from './samples'
import { inAnyPortion, stretchSound } from './stretchSound'

const HERTZ = 440

const tone = async (first: number, count: number): Promise<Stereo> => {
  const side = Float32Array.from({ length: count }, (_, at) =>
    Math.sin((2 * Math.PI * HERTZ * (first + at)) / DEFAULT_SAMPLE_RATE),
  )
  return [side, side.slice()]
}

test.each([0.25, 0.8, 1.5, 4])(
  'at speed %d a sound is as high and as loud as before',
  async (speed) => {
    const read = inAnyPortion(stretchSound(tone, speed, 0))
    // Uneven portions that make up one second; 7000 ends inside a piece, so leftovers must carry
    // over.
    const parts = [await read(7000), await read(1), await read(DEFAULT_SAMPLE_RATE - 7001)]
    const side = parts.flatMap(([left]) => [...left])
    expect(side).toHaveLength(DEFAULT_SAMPLE_RATE)

    // A tone rises through zero once per swing, so a second holds about 440 rises; merely played
    // four times as fast, it would have 1760.
    const rises = side.filter((sample, at) => sample >= 0 && (side[at - 1] ?? 0) < 0)
    expect(Math.abs(rises.length - HERTZ)).toBeLessThan(5)
    const steps = side.slice(1).map((sample, at) => Math.abs(sample - (side[at] ?? 0)))
    expect(Math.max(...steps)).toBeLessThan(0.08) // no click; the tone itself has 0.058
    // The mean square of a full sine is one half, hence the doubling.
    const power = side.reduce((sum, sample) => sum + sample ** 2, 0) / side.length
    expect(Math.sqrt(2 * power)).toBeCloseTo(1, 1)
  },
)

test.each([0.5, 0.8, 1.5, 2])('at speed %d a click is heard when it should be', async (speed) => {
  const [from, to] = [0.4, 0.42].map((sec) => sec * DEFAULT_SAMPLE_RATE) as [number, number]
  const click = async (first: number, count: number): Promise<Stereo> => {
    const [side] = await tone(first, count)
    const heard = side.map((sample, at) => (from <= first + at && first + at < to ? sample : 0))
    return [heard, heard.slice()]
  }
  const [side] = await inAnyPortion(stretchSound(click, speed, 0))(1.2 * DEFAULT_SAMPLE_RATE)
  const power = side.reduce((sum, sample) => sum + sample ** 2, 0)
  const middle = side.reduce((sum, sample, at) => sum + at * sample ** 2, 0) / power
  // The burst's middle, 0.41 s, moves with the speed: to 0.205 s at 2 and 0.82 s at 0.5, within
  // the 1.2 s read.
  const late = middle / DEFAULT_SAMPLE_RATE - 0.41 / speed
  expect(Math.abs(late)).toBeLessThan(0.015) // half a frame
})
