/*
 * Checks that a new draft's time is rounded up to five minutes, and that days are local.
 */
import { expect, test } from 'vitest'
import { dayKeyOf, defaultPostSettings } from './tiktok'

// Minute 57 becomes 60, which carries 11:60 to 12:00; seconds are dropped.
test.each([
  ['10:57:40', '12:00'],
  ['10:55:10', '11:55'],
  ['23:10:00', '00:10'],
])('a draft begun at %s is posted at %s', (now, first) => {
  const { whenToPost } = defaultPostSettings(new Date(`2026-03-01T${now}`))
  const time = whenToPost.kind === 'schedule' ? new Date(whenToPost.dateISO) : null
  expect(time?.toTimeString().slice(0, 8)).toBe(`${first}:00`)
})

test('a day is the local one', () => {
  expect(dayKeyOf(new Date(2026, 0, 2, 0, 5))).toBe('2026-01-02')
})
