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
    const parts = [await read(7000), await read(1), await read(DEFAULT_SAMPLE_RATE - 7001)]
    const side = parts.flatMap(([left]) => [...left])
    expect(side).toHaveLength(DEFAULT_SAMPLE_RATE)

    const rises = side.filter((sample, at) => sample >= 0 && (side[at - 1] ?? 0) < 0)
    expect(Math.abs(rises.length - HERTZ)).toBeLessThan(5)
    const steps = side.slice(1).map((sample, at) => Math.abs(sample - (side[at] ?? 0)))
    expect(Math.max(...steps)).toBeLessThan(0.08) // no click; the tone itself has 0.058
    const power = side.reduce((sum, sample) => sum + sample ** 2, 0) / side.length
    expect(Math.sqrt(2 * power)).toBeCloseTo(1, 1)
  },
)
