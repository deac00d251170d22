import { type Arithmetic, clamp01 } from '../arithmetic'

/** How a picture moves, at full intensity. */
interface Movement<Value> {
  /** By how much it is larger. */
  growth: Value
  /** In pixels of the canvas, to the right and down. */
  dx: Value
  dy: Value
}

interface Moment<Value> {
  /** Seconds after the clip's start. */
  sec: Value
  /** From 0 at its start to 1 at its end. */
  done: Value
}

type Motion = <Value>(
  math: Arithmetic<Value>,
  moment: Moment<Value>,
) => Partial<Movement<Value | number>>

const turns = (perSec: number) => 2 * Math.PI * perSec

const MOTIONS = {
  zoomIn: ({ times }, { done }) => ({ growth: times(0.3, done) }),
  zoomOut: ({ minus, times }, { done }) => ({ growth: times(0.3, minus(1, done)) }),
  kenBurns: ({ plus, times }, { done }) => ({
    growth: plus(0.1, times(0.2, done)),
    dx: times(-40, done),
    dy: times(-25, done),
  }),
  pulse: ({ minus, times, cos }, { sec }) => ({
    growth: times(0.04, minus(1, cos(times(turns(2), sec)))),
  }),
  /** Larger by so much that the edges stay out of sight. */
  shake: ({ plus, times, sin }, { sec }) => ({
    growth: 0.06,
    dx: times(14, sin(times(turns(6), sec))),
    dy: times(14, sin(plus(1.1, times(turns(8.22), sec)))),
  }),
} satisfies Record<string, Motion>

export type MotionKind = keyof typeof MOTIONS

/** In the order in which they are offered. */
export const MOTION_KINDS = Object.keys(MOTIONS) as MotionKind[]

export interface ClipMotion {
  kind: MotionKind
  /** 0 to 1. */
  intensity: number
  /** The picture stands still, as it is so many seconds after the start of a clip of this length. */
  stopped?: { sec: number; durationSec: number }
}

/** Whether the picture moves in the frame of its clip, which stays where it is. */
export const isFootprintMotion = (kind: MotionKind) => kind !== 'shake'

/** A clip as far as it tells how its picture moves. */
interface MovingClip {
  durationSec: number
  motion?: ClipMotion
}

const SHORTEST_SEC = 0.001

/**
 * How the picture of a clip is drawn so many seconds after the clip's start. `frame` is the size of the clip
 * on the canvas, in pixels.
 */
export function motionAt<Value>(
  math: Arithmetic<Value>,
  { motion, ...clip }: MovingClip,
  shownSec: Value,
  frame: { width: number; height: number },
): { scale: Value | number; dx: Value | number; dy: Value | number } {
  if (!motion) return { scale: 1, dx: 0, dy: 0 }
  const { plus, times, over, clamp } = math
  // A video may come from a later version, which has others. They are left out.
  const move: Motion = MOTIONS[motion.kind] ?? (() => ({}))
  const { sec, durationSec } = motion.stopped ?? { sec: shownSec, durationSec: clip.durationSec }
  const done = clamp(over(sec, Math.max(SHORTEST_SEC, durationSec)), 0, 1)
  const { growth = 0, dx = 0, dy = 0 } = move(math, { sec, done })
  const strength = clamp01(motion.intensity)
  const shift = (way: Value | number, size: number) => {
    if (!isFootprintMotion(motion.kind)) return times(strength, way)
    const furthest = times((strength * size) / 2, growth) // else a part of the frame would be empty
    return clamp(times(strength, way), times(-1, furthest), furthest)
  }
  return {
    scale: plus(1, times(strength, growth)),
    dx: shift(dx, frame.width),
    dy: shift(dy, frame.height),
  }
}
