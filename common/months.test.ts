/*
 * Checks month keys at the turn of the year.
 */
import { expect, test } from 'vitest'
import { monthOf, shiftMonth } from './months'

test('months follow each other across the years', () => {
  expect([shiftMonth('2026-12', 1), shiftMonth('2027-01', -1)]).toEqual(['2027-01', '2026-12'])
})

test('a sale late in the evening belongs to the month that the user’s clock shows', () => {
  // Built from local time: west of Greenwich, the ISO text already says January.
  expect(monthOf(new Date(2026, 11, 31, 23, 59).toISOString())).toBe('2026-12')
  expect(monthOf(new Date(2027, 0, 1, 0, 1).toISOString())).toBe('2027-01')
})
