/*
 * Checks into which `atempo` stages a speed is split.
 */
import { expect, test } from 'vitest'
import { atempoChain } from './filters'

test.each([
  [1.5, 'atempo=1.5'],
  [2, 'atempo=2'],
  [3, 'atempo=2.0,atempo=1.5'],
  [4, 'atempo=2.0,atempo=2'],
  [0.25, 'atempo=0.5,atempo=0.5'],
  [0, 'atempo=0'], // which FFmpeg refuses
])('a sound plays %d times as fast', (speed, stages) => {
  // Leaves out the resampling and the delay before each stage.
  const tempos = atempoChain(speed).match(/atempo=[\d.]+/g)
  expect(tempos?.join()).toBe(stages)
})
