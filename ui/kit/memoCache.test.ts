/*
 * Counts the calls of `compute` to tell stored values from computed ones.
 */
import { expect, test, vi } from 'vitest'
import { createMemoCache } from './memoCache'

test('computes again only after an invalidation, also for a missing value', () => {
  const compute = vi.fn((key: string) => (key === 'none' ? undefined : [key]))
  const cache = createMemoCache(compute)
  expect(cache.read('a')).toBe(cache.read('a'))
  cache.read('none')
  cache.read('none')
  // One call for "a" and one for "none": a stored undefined counts as a hit.
  expect(compute).toHaveBeenCalledTimes(2)
  cache.invalidate('a')
  cache.read('a')
  expect(compute).toHaveBeenCalledTimes(3)
})
