import { createHash } from 'node:crypto'
import type { OverlayCapture } from './captureOverlayPng'
import type { CutOut } from './cutOut'

/** Draws a part of a title. */
export type Capture = (overlay: OverlayCapture, signal: AbortSignal) => Promise<CutOut>

const MOST_BYTES = 64e6

/** Keeps the latest pictures, since the videos of a batch share all of a title but its texts. */
export function rememberPictures(capture: Capture): Capture {
  const known = new Map<string, CutOut>()
  return async (overlay, signal) => {
    const key = createHash('sha256').update(JSON.stringify(overlay)).digest('hex')
    const picture = known.get(key) ?? (await capture(overlay, signal))
    if (picture.blank) return picture
    known.delete(key) // the latest ones stand last
    known.set(key, picture)
    let bytes = 0
    for (const [older, { png }] of [...known].reverse()) {
      bytes += png.length
      if (bytes > MOST_BYTES) known.delete(older)
    }
    return picture
  }
}
