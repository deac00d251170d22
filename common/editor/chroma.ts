import { clamp, clamp01 } from '../arithmetic'

/** The colour that becomes transparent. */
export interface ChromaKey {
  color: string
  similarity: number
  blend: number
}

/** Takes a green screen away, and leaves white clothes and dark hair in front of it. */
export const DEFAULT_CHROMA_KEY: ChromaKey = { color: '#00d400', similarity: 0.2, blend: 0.08 }

/** That of usual green screens, for a text that is no colour. */
const USUAL_GREEN = 0x00d400

/** A key within its limits. Older versions of FFmpeg refuse a lower similarity. */
export const keyOf = ({ color, similarity, blend }: ChromaKey) => ({
  /** As 0xRRGGBB. */
  color: /^#?[\da-f]{6}$/i.test(color) ? Number.parseInt(color.replace('#', ''), 16) : USUAL_GREEN,
  similarity: clamp(similarity, 0.01, 1),
  blend: clamp01(blend),
})

/** How blue and how red a colour is, whatever its brightness, as television has it. */
const blueness = (red: number, green: number, blue: number) =>
  -0.148217 * red - 0.290981 * green + 0.439216 * blue
const redness = (red: number, green: number, blue: number) =>
  0.439216 * red - 0.367788 * green - 0.071427 * blue

/** FFmpeg reckons with the wider range of computers for the key, though not for the picture. */
const KEY_RANGE = 255 / 224

/** Less than this makes no softer edge. */
const LEAST_BLEND = 0.0001

/** Makes a colour transparent as the video has it. Each pixel is red, green, blue and opacity. */
export function applyChromaKey(pixels: Uint8ClampedArray, key: ChromaKey) {
  const { color, similarity, blend } = keyOf(key)
  const keyed = [color >> 16, (color >> 8) & 255, color & 255] as const
  const [keyBlue, keyRed] = [KEY_RANGE * blueness(...keyed), KEY_RANGE * redness(...keyed)]
  for (let at = 0; at < pixels.length; at += 4) {
    const [red, green, blue] = [pixels[at] ?? 0, pixels[at + 1] ?? 0, pixels[at + 2] ?? 0]
    const bluer = blueness(red, green, blue) - keyBlue
    const redder = redness(red, green, blue) - keyRed
    const beyond = Math.sqrt((bluer ** 2 + redder ** 2) / 2) / 255 - similarity
    const kept = blend > LEAST_BLEND ? clamp01(beyond / blend) : Number(beyond > 0)
    pixels[at + 3] = (pixels[at + 3] ?? 0) * kept
  }
}
