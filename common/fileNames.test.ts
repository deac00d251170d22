import { expect, test } from 'vitest'
import { isSingleName, toSafeFileName } from './fileNames'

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

test('a stored name is used where it is no path, also one that is not made any more', () => {
  const used = ['clip', 'Áo "hè"... 100%. ', '.hidden', '12:30']
  const paths = [
    '',
    '.',
    '..',
    '.. ',
    '../a',
    'a/../../b',
    '..\\a',
    '/etc',
    '\\\\nas\\a',
    'a\0',
    'a\n',
  ]
  const names = [...used, ...paths]
  expect(names.filter((name) => isSingleName(name, false))).toEqual(used)
  const onWindows = [...names, 'C:', 'C:a', 'clip.mp4:a']
  expect(onWindows.filter((name) => isSingleName(name, true))).toEqual(used.slice(0, -1))
})
