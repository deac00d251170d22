/*
 * Replaces both the clock and Node's list of active resources, so that the wait can be taken past
 * its limit without real time passing.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { filesAtRest } from './filesAtRest'

// The fake clock swaps the global `setTimeout` only, so the promised one is rebuilt on it here.
vi.mock('node:timers/promises', () => ({
  setTimeout: (ms: number) => new Promise((resolve) => setTimeout(resolve, ms)),
}))

test('work on files may take its time, but a drive that never answers is given up', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const active = vi.spyOn(process, 'getActiveResourcesInfo').mockReturnValue(['FSReqPromise'])

  const slow = filesAtRest()
  await vi.advanceTimersByTimeAsync(50_000)
  active.mockReturnValue(['Timeout'])
  await vi.advanceTimersByTimeAsync(1000)
  expect(await slow).toBe(true)

  active.mockReturnValue(['FSReqCallback', 'Timeout'])
  const dead = filesAtRest()
  await vi.advanceTimersByTimeAsync(100_000)
  expect(await dead).toBe(false)
})
