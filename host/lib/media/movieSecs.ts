import { open } from 'node:fs/promises'

const HEADER_BYTES = 16

/**
 * How long an MP4 or MOV file plays by its header, without what was trimmed off; null when the file
 * is not all there, or comes in fragments.
 */
export async function readMovieSecs(path: string) {
  const file = await open(path)
  try {
    const { size: fileBytes } = await file.stat()
    const read = async (at: number, length: number) =>
      (await file.read(Buffer.alloc(length), 0, length, at)).buffer
    let secs: number | null = null
    let at = 0
    while (at + HEADER_BYTES <= fileBytes) {
      const header = await read(at, HEADER_BYTES)
      const name = header.toString('latin1', 4, 8)
      if (name === 'moof') return null
      if (name === 'moov') secs = movieSecs(await read(at + 8, 40))
      const shortSize = header.readUInt32BE()
      const size = shortSize === 1 ? Number(header.readBigUInt64BE(8)) : shortSize
      if (size < 8) return null
      at += size
    }
    return at <= fileBytes ? secs : null
  } finally {
    await file.close()
  }
}

/** Reads the movie's header, which comes first in its index. */
function movieSecs(index: Buffer) {
  if (index.toString('latin1', 4, 8) !== 'mvhd') return null
  const isLong = index.readUInt8(8) === 1
  const duration = isLong ? Number(index.readBigUInt64BE(32)) : index.readUInt32BE(24)
  return duration / index.readUInt32BE(isLong ? 28 : 20)
}
