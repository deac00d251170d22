import { expect, test } from 'vitest'
import { isFullCrop, withinPicture } from './crop'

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

test.each([
  [{ x: 0, y: 0.00005, width: 1, height: 0.99995 }, true],
  [{ x: 0, y: 0, width: 1, height: 0.99 }, false],
])('whether %j leaves all of the picture: %s', (crop, expected) => {
  expect(isFullCrop(crop)).toBe(expected)
})
