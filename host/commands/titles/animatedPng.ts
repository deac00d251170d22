import { crc32, deflateSync } from 'node:zlib'

/** A picture that shows for a while, in its place on the canvas. */
export interface Still {
  png: Buffer
  x: number
  y: number
  startMs: number
  endMs: number
}

interface Frame {
  width: number
  height: number
  x: number
  y: number
  /** The compressed rows. */
  pixels: Buffer
  endMs: number
}

const SIGNATURE = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1')

/** Red, green, blue and opacity in eight bits each, and row after row, as browsers write them. */
const FORMAT = Buffer.from([8, 6, 0, 0, 0])

/** A frame's length has two bytes. */
const LONGEST_FRAME_MS = 0xffff

/** The first frame must fill the animation. So an empty one precedes all others, before the video. */
export const LEAD_IN_SEC = 1

/** Whether a picture can become a frame as it is. */
export const fitsAnimation = (png: Buffer) => png.subarray(24, 29).equals(FORMAT)

/**
 * Joins pictures that follow each other into one that is animated. Nothing is decoded, and it is
 * just large enough for them; `x` and `y` are its place on the canvas.
 */
export function joinStills(stills: Still[]) {
  const placed = stills.map((still) => ({ ...still, ...readPng(still.png) }))
  // Even, since videos store the colours of two pixels as one.
  const left = Math.min(...placed.map(({ x }) => x)) & ~1
  const top = Math.min(...placed.map(({ y }) => y)) & ~1
  const width = Math.max(...placed.map((picture) => picture.x + picture.width)) - left
  const height = Math.max(...placed.map((picture) => picture.y + picture.height)) - top

  const gap = clearFrame(1, 1)
  const frames = [
    { ...clearFrame(width, height), endMs: 0 },
    ...placed.flatMap((picture) => [
      { ...gap, endMs: picture.startMs },
      { ...picture, x: picture.x - left, y: picture.y - top },
    ]),
    { ...gap, endMs: Math.max(...placed.map(({ endMs }) => endMs)) + 1 },
  ]
  return { x: left, y: top, png: writeAnimation(width, height, frames) }
}

function readPng(png: Buffer) {
  const pixels: Buffer[] = []
  for (let at = SIGNATURE.length; at + 8 <= png.length; ) {
    const end = at + 8 + png.readUInt32BE(at)
    if (png.toString('latin1', at + 4, at + 8) === 'IDAT') pixels.push(png.subarray(at + 8, end))
    at = end + 4 // a checksum follows
  }
  return {
    width: png.readUInt32BE(16),
    height: png.readUInt32BE(20),
    pixels: Buffer.concat(pixels),
  }
}

const clearFrame = (width: number, height: number) => ({
  width,
  height,
  x: 0,
  y: 0,
  pixels: deflateSync(Buffer.alloc((1 + 4 * width) * height)),
})

function writeAnimation(width: number, height: number, frames: Frame[]) {
  const chunks: Buffer[] = []
  let count = 0
  let parts = 0
  let shownMs = -LEAD_IN_SEC * 1000
  for (const frame of frames) {
    while (shownMs < frame.endMs) {
      const ms = Math.min(frame.endMs - shownMs, LONGEST_FRAME_MS)
      const length = ms * 0x10000 + 1000 // in thousandths of a second
      const area = [frame.width, frame.height, frame.x, frame.y]
      chunks.push(chunk('fcTL', uint32(parts++, ...area, length), VANISHING))
      chunks.push(
        count++ === 0 ? chunk('IDAT', frame.pixels) : chunk('fdAT', uint32(parts++), frame.pixels),
      )
      shownMs += ms
    }
  }
  return Buffer.concat([
    SIGNATURE,
    chunk('IHDR', uint32(width, height), FORMAT),
    chunk('acTL', uint32(count, 1)),
    ...chunks,
    chunk('IEND'),
  ])
}

/** After its time a frame leaves nothing behind, and it replaces what was there. */
const VANISHING = Buffer.from([1, 0])

function chunk(type: string, ...parts: Buffer[]) {
  const content = Buffer.concat([Buffer.from(type, 'latin1'), ...parts])
  return Buffer.concat([uint32(content.length - 4), content, uint32(crc32(content))])
}

function uint32(...values: number[]) {
  const bytes = Buffer.alloc(4 * values.length)
  for (const [index, value] of values.entries()) bytes.writeUInt32BE(value, 4 * index)
  return bytes
}
