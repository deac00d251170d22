/*
 * Counts calls of two mocks to see when the guard takes and ends its hold: `keepAwake` hands back
 * `letSleep`, so the one marks the start and the other the end.
 */
import { expect, test, vi } from 'vitest'
import { uploadPowerGuard } from './uploadPower'

test('overlapping uploads share one guard, which ends with the last of them', () => {
  const letSleep = vi.fn()
  const keepAwake = vi.fn(() => letSleep)
  const { acquireUploadPower, releaseUploadPower } = uploadPowerGuard(keepAwake)

  releaseUploadPower() // nothing was acquired
  acquireUploadPower()
  acquireUploadPower()
  releaseUploadPower()
  expect(keepAwake).toHaveBeenCalledOnce()
  expect(letSleep).not.toHaveBeenCalled()

  releaseUploadPower()
  expect(letSleep).toHaveBeenCalledOnce()
  // With the count back at zero, the next upload has to take a new hold.
  acquireUploadPower()
  expect(keepAwake).toHaveBeenCalledTimes(2)
})
