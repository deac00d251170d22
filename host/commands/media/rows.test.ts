/*
 * Counts how often the work is started: once by building the rows, not again for the first
 * question, once more for the second.
 */
import { expect, test } from 'vitest'
import type { Host } from '../room'
import { mediaRows } from './rows'

test('FFmpeg is looked for before the page asks, and again whenever it asks later', async () => {
  let looks = 0
  const runToEnd = async () => ++looks
  const rows = mediaRows({ runToEnd, sender: () => () => {}, folders: {} } as unknown as Host)
  expect(looks).toBe(1)
  expect(await rows.check_ffmpeg()).toBe(1)
  expect(await rows.check_ffmpeg()).toBe(2)
})
