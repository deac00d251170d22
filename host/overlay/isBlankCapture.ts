import { decode } from 'fast-png'

const BYTES_PER_PIXEL = 4
/** A drawing that hides between the looked-at pixels is too small to be seen in a video. */
const LOOK_AT_EVERY = 64

/** Whether nothing at all is drawn in a PNG picture with transparency. */
export function isBlankCapture(png: Uint8Array) {
  const { data } = decode(png)
  for (let alpha = 3; alpha < data.length; alpha += BYTES_PER_PIXEL * LOOK_AT_EVERY) {
    if (data[alpha] !== 0) return false
  }
  return true
}
