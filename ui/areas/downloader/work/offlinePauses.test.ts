/*
 * Measures successive pauses on a fake clock: over 20 of them the length never shrinks, from 3
 * seconds up to 3 minutes, and startOver brings it back to 3 seconds.
 */
import { expect, test, vi } from 'vitest'
import { makeOfflinePauses } from './offlinePauses'

test('tries are seconds apart at first, and later some minutes', async () => {
  vi.useFakeTimers()
  const pauses = makeOfflinePauses()
  async function measureNext() {
    const start = Date.now()
    // Not awaited yet, as its timer runs out only when the clock is moved.
    const passing = pauses.pass()
    await vi.advanceTimersToNextTimerAsync()
    await passing
    return Date.now() - start
  }
  const lengths: number[] = []
  while (lengths.length < 20) lengths.push(await measureNext())
  expect(lengths).toEqual(lengths.toSorted((one, other) => one - other))
  expect([lengths[0], lengths.at(-1)]).toEqual([3000, 180_000])
  pauses.startOver()
  expect(await measureNext()).toBe(3000)
  vi.useRealTimers()
})
