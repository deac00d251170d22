import { open } from 'node:fs/promises'

/** What FFmpeg leaves out when it reads a TIFF. */
export interface TiffFacts {
  /** How the photo was held, as a number from 1 to 8. */
  orientation: number
  /** Parts of it may be transparent. */
  isClear: boolean
  /** What its colours mean; empty where it doesn't tell. */
  profile: Uint8Array
}

const [ORIENTATION, EXTRA_SAMPLES, PROFILE] = [274, 338, 34_675]

export async function readTiff(path: string): Promise<TiffFacts> {
  const file = await open(path)
  const read = async (at: number, length: number) => {
    const bytes = new DataView(new ArrayBuffer(length))
    await file.read(bytes, 0, length, at)
    return bytes
  }
  try {
    const start = await read(0, 8)
    const isLittle = String.fromCharCode(start.getUint8(0)) === 'I'
    const list = start.getUint32(4, isLittle)
    const count = (await read(list, 2)).getUint16(0, isLittle)
    const entries = await read(list + 2, 12 * count)
    const placeOf = (tag: number) => {
      const places = Array.from({ length: count }, (_, index) => 12 * index)
      return places.find((at) => entries.getUint16(at, isLittle) === tag)
    }
    const [turn, profile] = [placeOf(ORIENTATION), placeOf(PROFILE)]
    const numberAt = (at: number) => entries.getUint32(at, isLittle)
    const bytes = profile && (await read(numberAt(profile + 8), numberAt(profile + 4)))
    return {
      orientation: turn === undefined ? 1 : entries.getUint16(turn + 8, isLittle),
      isClear: placeOf(EXTRA_SAMPLES) !== undefined,
      profile: new Uint8Array(bytes ? bytes.buffer : []),
    }
  } finally {
    await file.close()
  }
}
