import type { PixelSize } from '../../../common/scenes/crop'

/** The size of a video that is made so small that its longer side has this length at most. */
export function sizeWithin(edge: number, { width, height }: PixelSize): PixelSize {
  const scale = Math.min(1, edge / Math.max(width, height))
  const even = (side: number) => Math.max(2, Math.round((side * scale) / 2) * 2) // as encoders need it
  return { width: even(width), height: even(height) }
}
