/*
 * Checks which fault a project's name is given, and that the default name has none.
 */
import { expect, test } from 'vitest'
import { checkProjectName, defaultProjectName } from './projectName'

// Where two faults apply, the row fixes which one wins: 256 characters ending in "?" count as too
// long, not as invalid.
test.each([
  ['Áo thun mùa hè', null],
  ['  ', 'empty'],
  ['x'.repeat(255), null],
  [`${'x'.repeat(255)}?`, 'tooLong'],
  ['50% off?', 'invalid'],
  ['a\\b', 'invalid'],
  ['v1..2', 'invalid'],
  ['Áo\tđỏ', 'invalid'],
  ['và vân vân.', 'invalid'],
  ['con.txt', 'reserved'],
  ['LPT9', 'reserved'],
  ['aux', 'reserved'],
  ['console', null],
  ['com10', null],
  [' clips ', 'duplicate'],
  ['Clips 2', null],
  ['Váy hè'.normalize('NFD'), 'duplicate'],
])('%s: %s', (name, problem) => {
  expect(checkProjectName(name, ['Clips ', 'Váy hè'])).toBe(problem)
})

test('the default name says when, and can be used', () => {
  // Months count from 0, so 2 is March.
  const name = defaultProjectName(new Date(2026, 2, 5, 9, 7, 3))
  expect(name).toBe('2026-03-05 09-07-03')
  expect(checkProjectName(name, [])).toBeNull()
})
