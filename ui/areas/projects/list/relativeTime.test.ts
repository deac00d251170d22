/*
 * Checks that ages are rounded down around the unit boundaries, and that less than a minute or a
 * future time gives null.
 */
import { expect, test } from 'vitest'
import { relativeTime } from './relativeTime'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

test.each([
  [MINUTE - 1, null],
  [-HOUR, null],
  [MINUTE, '1 minute ago'],
  [HOUR - 1, '59 minutes ago'],
  [24 * HOUR - 1, '23 hours ago'],
  [24 * HOUR, 'yesterday'],
  [400 * 24 * HOUR, '400 days ago'],
])('%i ms ago is %s', (passed, text) => {
  const now = Date.now()
  expect(relativeTime(now - passed, now, 'en')).toBe(text)
})
