/*
 * Checks which paths count as inside a folder, and the renaming of a folder within JSON text.
 */
import { expect, test } from 'vitest'
import { isWithin, rewriteLegacyPaths } from './projects'

// Dots within a name are harmless; ".." as a whole element is refused, behind either slash.
test.each([
  ['/shop', true],
  ['/shop/videos/..1.mp4', true],
  ['/shop\\videos\\a..b\\1.mp4', true],
  ['/shop2/1.mp4', false],
  ['/shop/../phone/1.mp4', false],
  ['/shop\\videos\\..\\..', false],
])('whether %s is within /shop', (path, expected) => {
  expect(isWithin('/shop', path)).toBe(expected)
})

test('finds Windows paths with the doubled backslashes of JSON', () => {
  const text = JSON.stringify(['C:\\P\\output\\v.mp4', 'C:\\P\\output2\\v.mp4'])
  expect(JSON.parse(rewriteLegacyPaths(text, 'C:\\P', 'output', 'videos', '\\'))).toEqual([
    'C:\\P\\videos\\v.mp4',
    'C:\\P\\output2\\v.mp4',
  ])
})
