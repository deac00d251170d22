import type { Arithmetic } from '../arithmetic'
import { clampNumber, clampStartSec } from '../configValues'

// What the page that draws the torn title and the host that moves its parts have to agree on.

const LONGEST_SEC = 60

/** The tear and the slogan after it need this much longer than the box stands. */
export const tornHoldMinSec = (boxDurationSec: number) => boxDurationSec + 1.5

/** When the parts of a torn title come and go, from settings that may be of any kind. */
export function tornTiming(config: Record<string, unknown>) {
  const boxDurationSec = clampNumber(config.boxDurationSec, 0, LONGEST_SEC, 0) || 5
  const holdSec = clampNumber(config.holdSec, 0, LONGEST_SEC, Number.NaN)
  return {
    startSec: clampStartSec(config.startSec),
    /** How long the box stays whole before it is torn away. */
    boxDurationSec,
    /** Null where the settings don't say when the title ends. */
    holdSec: Number.isNaN(holdSec) ? null : Math.max(holdSec, tornHoldMinSec(boxDurationSec)),
  }
}

/** Where the parts of the torn title lie in a frame of this size, in pixels. */
export function tornLayout(width: number, height: number) {
  const sideMargin = Math.round(width * 0.035)
  const bandPinkHeight = Math.round(width * 0.4444)
  const boxHeight = Math.round((width - 2 * sideMargin) * 0.509)
  return {
    sideMargin,
    /** The height of the band's coloured part. */
    bandPinkHeight,
    boxHeight,
    /** The middle of the box lies on the upper edge of the band. */
    boxBottom: bandPinkHeight - Math.round(boxHeight / 2),
    bandHeadlinePadTop: Math.round(height * 0.03),
    boxPadding: Math.round(height * 0.026),
    titleFont: Math.round(height * 0.03),
    descFont: Math.round(height * 0.0215),
    bannerFont: Math.round(height * 0.024),
  }
}

/** How the box is torn away, and the slogan comes; lengths are in widths of the box. */
export const TEAR = {
  secs: 0.7,
  slant: 0.22,
  /** Of the paper that shows along the edge. */
  fringe: 0.022,
  paper: '#FAF7F0',
  sloganSecs: 0.4,
}

/** Where the edge of the tear lies before it moves left; `y` is 0 at the top of the box, and 1 at its foot. */
export function tearEdge<Value>(math: Arithmetic<Value>, y: Value): Value {
  const { plus, minus, times, sin } = math
  const wave = (height: number, pitch: number, phase: number) =>
    times(height, sin(plus(times(pitch, y), phase)))
  return plus(
    times(TEAR.slant, minus(1, y)),
    ...[wave(0.0055, 70, 0.7), wave(0.003, 149.1, 1.7), wave(0.0015, 298.9, 4.2)],
    1,
  )
}
