/*
 * Sends small pictures of white dots on a clear ground through `cutOut` as PNGs and reads the part
 * back, so that its place, size and pixels can be compared as plain numbers.
 */
import { decode, encode } from 'fast-png'
import { expect, test } from 'vitest'
import { cutOut } from './cutOut'

const CLEAR = [0, 0, 0, 0]
const WHITE = [255, 255, 255, 255]

/** Cuts out of a picture of 8×8 pixels, in which these are white. */
function cut(...white: string[]) {
  const pixels = Array.from({ length: 64 }, (_, at) =>
    white.includes(`${at % 8},${Math.floor(at / 8)}`) ? WHITE : CLEAR,
  )
  const data = new Uint8Array(pixels.flat())
  const { png, ...area } = cutOut(encode({ width: 8, height: 8, channels: 4, data }))
  const part = decode(png)
  expect([part.width, part.height]).toEqual([area.width, area.height])
  return { ...area, pixels: [...new Uint32Array(new Uint8Array(part.data).buffer)] }
}

test('what is drawn is cut out at even places', () => {
  // The drawn columns 3 and 4 become 2 to 5: x goes down to 2, and the right edge goes from 5 up
  // to 6.
  expect(cut('3,2', '4,5')).toMatchObject({ x: 2, y: 2, width: 4, height: 4, blank: false })
  expect(cut('0,0', '7,7')).toMatchObject({ x: 0, y: 0, width: 8, height: 8, blank: false })
})

test('a picture without transparency, as browsers take it of a full frame, stays whole', () => {
  const png = encode({ width: 8, height: 6, channels: 3, data: new Uint8Array(8 * 6 * 3) })
  expect(cutOut(png)).toEqual({ x: 0, y: 0, width: 8, height: 6, png, blank: false })
})

test('where nothing is drawn a clear picture is left', () => {
  expect(cut()).toEqual({ x: 0, y: 0, width: 2, height: 2, blank: true, pixels: [0, 0, 0, 0] })
})

test('no black shows around a white dot when it is scaled: what is clear beside it is white too', () => {
  // The pixel across the corner has no white beside it in the first pass; it gets 0xffffff in the
  // second, from its neighbour.
  expect(cut('0,0').pixels).toEqual([0xffffffff, 0xffffff, 0xffffff, 0xffffff])
})
