/*
 * Checks the limits of crops, and of insets that are turned into a crop and back.
 */
import { expect, test } from 'vitest'
import { cropToInsets, insetsToCrop, isFullCrop, withinPicture } from './crop'

// The size is limited before the place: a width of 0.2 leaves x at most 0.8.
test.each([
  [
    { x: 0, y: 0.5, width: 0, height: 0.5 },
    { x: 0, y: 0.5, width: 0.01, height: 0.5 },
  ],
  [
    { x: 0.95, y: -1, width: 0.2, height: 2 },
    { x: 0.8, y: 0, width: 0.2, height: 1 },
  ],
])('a crop stays within the picture, and leaves some of it: %j', (crop, expected) => {
  expect(withinPicture(crop)).toEqual(expected)
})

// Shares up to 0.0001 count as nothing cut off.
test.each([
  [{ x: 0, y: 0.00005, width: 1, height: 0.99995 }, true],
  [{ x: 0, y: 0, width: 1, height: 0.99 }, false],
])('whether %j leaves all of the picture: %s', (crop, expected) => {
  expect(isFullCrop(crop)).toBe(expected)
})

test('at least a tenth of a picture is left, whatever is cut off', () => {
  // Left and top go first: after 0.8, right gets 0.1 of its 0.5, and after 0.9, bottom gets 0.
  const insets = cropToInsets(insetsToCrop({ left: 0.8, right: 0.5, top: 0.95, bottom: 0.2 }))
  const closeTo = (value: number) => expect.closeTo(value)
  expect(insets).toEqual({
    left: closeTo(0.8),
    right: closeTo(0.1),
    top: closeTo(0.9),
    bottom: closeTo(0),
  })
})
