/*
 * Checks the cleaning of names: '...' becomes '_.' first, then loses its last dot.
 */
import { expect, test } from 'vitest'
import { toSafeFileName } from './toSafeFileName'

test.each([
  ['a/b:c', 'a_b_c'],
  ['...', '_'],
  ['clip?. ', 'clip_'],
  ['   ', 'untitled'],
  ['.', 'untitled'],
])('"%s" becomes "%s"', (name, safe) => {
  expect(toSafeFileName(name)).toBe(safe)
})
