/*
 * Checks that file names made from arbitrary text are usable, that paths built from long ones stay
 * short enough, and which stored names are refused.
 */
import { expect, test } from 'vitest'
import { isSingleName, outputStem, toSafeFileName } from './fileNames'

// Pairs of dots are replaced before trailing dots are cut, so "..." turns into "_." and then "_",
// while "." leaves nothing.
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

test.each(['C:\\Users\\Hoa\\Videos\\Shop\\edited-videos', `D:\\${'x'.repeat(190)}`])(
  'clips that are called after a long caption can be opened on Windows, below %s',
  (dir) => {
    const source = `D:\\Tải về\\${'Áo dài '.repeat(18)}.mp4`
    // Below the folder of 193 characters, 33 - 24 leaves 9, so the minimum of 10 applies; the
    // clip's stem then gets 52 - 24 = 28.
    const folder = `${dir}\\${outputStem(source, dir, 2)} (2)`
    const clip = `${folder}\\${outputStem(source, folder)}-scene-001.mp4`
    expect(clip.length).toBeLessThan(260)
    expect(clip).toMatch(/Áo dài.*Áo dài.*-scene/)
    // No Windows limit here: 18 × 7 characters, less the trailing space.
    expect(outputStem(source, '/home/hoa/edited-videos', 2)).toHaveLength(125)
  },
)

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
