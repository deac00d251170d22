/*
 * Runs single pixels through the default key and compares the opacity that is left.
 */
import { expect, test } from 'vitest'
import { applyChromaKey, DEFAULT_CHROMA_KEY } from './chroma'

test.each([
  ['a green screen', [62, 185, 82], 0],
  ['its darker corner', [36, 151, 50], 0],
  ['a white shirt', [255, 255, 255], 255],
  ['a shirt that the screen shines on', [205, 220, 200], 255],
  ['black hair', [20, 22, 20], 255],
  ['what was half clear before', [255, 255, 255, 128], 128],
])('at first the key leaves of %s: %j → %i', (_, [red, green, blue, alpha = 255], expected) => {
  const pixels = Uint8ClampedArray.of(red ?? 0, green ?? 0, blue ?? 0, alpha)
  // White is about 0.31 from the key, past 0.2 + 0.08, so it keeps the opacity it had, be it 255
  // or 128.
  applyChromaKey(pixels, DEFAULT_CHROMA_KEY)
  expect(pixels[3]).toBe(expected)
})
