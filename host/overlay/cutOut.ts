import { type DecodedPng, decode, encode } from 'fast-png'

/** What is drawn in a picture, without the empty space around it. */
export interface CutOut extends Area {
  png: Uint8Array
  /** Nothing is drawn at all. */
  blank: boolean
}

/** A part of a picture, in even numbers: videos store the colours of two pixels as one. */
export interface Area {
  x: number
  y: number
  width: number
  height: number
}

/** Cuts out of a PNG picture with transparency what is drawn there. */
export function cutOut(png: Uint8Array): CutOut {
  const picture = decode(png)
  const { width, height, channels } = picture
  // Browsers leave out the transparency of a picture that has none.
  if (channels === 3) return { x: 0, y: 0, width, height, png, blank: false }
  const drawn = drawnArea(picture)
  const area = drawn ?? { x: 0, y: 0, width: 2, height: 2 }
  return { ...area, png: encodeArea(picture, area), blank: drawn === null }
}

function drawnArea({ data, width, height }: DecodedPng): Area | null {
  const pixels = new Uint32Array(data.buffer, data.byteOffset, width * height)
  let [left, top, right, bottom] = [width, height, 0, 0]
  for (let y = 0, at = 0; y < height; y++) {
    for (let x = 0; x < width; x++, at++) {
      if (pixels[at] === 0) continue
      if (x < left) left = x
      if (x >= right) right = x + 1
      if (y < top) top = y
      bottom = y + 1
    }
  }
  if (right === 0) return null
  const [x, y] = [left - (left % 2), top - (top % 2)]
  return { x, y, width: right - x + (right % 2), height: bottom - y + (bottom % 2) }
}

/**
 * Clear pixels get the colour of what is drawn beside them. Otherwise they would be black, which would show
 * around bright letters when the picture is scaled.
 */
function bleed(pixels: Uint32Array, width: number) {
  for (let pass = 0; pass < 2; pass++) {
    const before = pixels.slice()
    for (let at = 0; at < before.length; at++) {
      if (before[at] !== 0) continue
      const beside =
        before[at - 1] || before[at + 1] || before[at - width] || before[at + width] || 0
      pixels[at] = beside & 0xffffff
    }
  }
}

function encodeArea({ data, width }: DecodedPng, area: Area) {
  const cut = new Uint8Array(4 * area.width * area.height)
  for (let row = 0; row < area.height; row++) {
    const start = 4 * ((area.y + row) * width + area.x)
    cut.set(data.subarray(start, start + 4 * area.width), 4 * row * area.width)
  }
  bleed(new Uint32Array(cut.buffer), area.width)
  return encode({ ...area, data: cut, channels: 4 }, { zlib: { level: 1 } })
}
