import { expect, test } from 'vitest'
import { toSafeFileName } from './fileNames'

test.each([
  ['a/b:c', 'a_b_c'],
  ['...', '_'],
  ['clip?. ', 'clip_'],
  ['   ', 'untitled'],
  ['.', 'untitled'],
  ['Áo\tđỏ', 'Áo_đỏ'],
  ['con.mp4', '_con.mp4'],
])('"%s" becomes "%s"', (name, safe) => {
  expect(toSafeFileName(name)).toBe(safe)
})
