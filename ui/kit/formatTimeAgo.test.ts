/*
 * Checks the borders between units to the millisecond, so both times come from one reading of the
 * clock; a time still to come counts as just now.
 */
import { expect, test } from 'vitest'
import { i18n } from '../i18n/i18n'
import { formatTimeAgo } from './formatTimeAgo'

await i18n.changeLanguage('en')

const MINUTE = 60_000
const HOUR = 60 * MINUTE

test.each([
  [MINUTE - 1, 'Just now'],
  [-HOUR, 'Just now'],
  [MINUTE, '1 minute ago'],
  [HOUR - 1, '59 minutes ago'],
  [24 * HOUR - 1, '23 hours ago'],
  [24 * HOUR, 'yesterday'],
  [400 * 24 * HOUR, '400 days ago'],
])('%i ms ago is %s', (passed, text) => {
  const now = Date.now()
  expect(formatTimeAgo(now - passed, now)).toBe(text)
})
