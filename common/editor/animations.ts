import { type Arithmetic, clamp01 } from '../arithmetic'

/** How a clip comes into its place, and leaves it. */
interface Entrance {
  /** Where it comes from: so many widths of the canvas right of its place. It leaves to the other side. */
  x?: number
  /** So many heights of the canvas below its place. */
  y?: number
  /** Its size at first, and in the end, when 1 is its own. */
  scale?: number
  /** It grows too large before it settles. */
  overshoots?: boolean
  fades?: boolean
}

const ANIMATIONS = {
  fade: { fades: true },
  slideLeft: { x: 1 },
  slideRight: { x: -1 },
  slideUp: { y: 1 },
  slideDown: { y: -1 },
  pop: { scale: 0.55, overshoots: true },
  punch: { scale: 1.45 },
} satisfies Record<string, Entrance>

export type TransitionKind = keyof typeof ANIMATIONS

/** A video may come from a later version, which has others. They are left out. */
const entranceOf = (kind: TransitionKind): Entrance => ANIMATIONS[kind] ?? {}

/** In the order in which they are offered. */
export const TRANSITION_KINDS = Object.keys(ANIMATIONS) as TransitionKind[]

export interface ClipAnimation {
  kind: TransitionKind
  durationSec: number
}

/** A clip as far as it tells how it comes and goes. */
export interface ShownClip {
  durationSec: number
  fadeInSec: number
  fadeOutSec: number
  transition?: ClipAnimation
  exit?: ClipAnimation
}

/** How long a clip fades in and out. Where it also comes or goes by fading, the longer one counts. */
export function fadesOf({ durationSec, fadeInSec, fadeOutSec, transition, exit }: ShownClip) {
  const lengthOf = (fadeSec: number, animation?: ClipAnimation) => {
    const animated = animation && entranceOf(animation.kind).fades ? animation.durationSec : 0
    return Math.min(Math.max(fadeSec, animated), durationSec)
  }
  return { inSec: lengthOf(fadeInSec, transition), outSec: lengthOf(fadeOutSec, exit) }
}

/** How much of a clip's own opacity it has, so many seconds after its start. */
export function fadeAt(clip: ShownClip, sec: number): number {
  const { inSec, outSec } = fadesOf(clip)
  const coming = inSec > 0 ? clamp01(sec / inSec) : 1
  const going = outSec > 0 ? clamp01((clip.durationSec - sec) / outSec) : 1
  return coming * going
}

/** Where a clip is on its way; in its place, that is 0, 0 and 1. */
interface Place<Value> {
  /** In widths of the canvas, to the right. */
  dx: Value
  /** In heights of the canvas, downwards. */
  dy: Value
  scale: Value
}

const IN_PLACE: Place<number> = { dx: 0, dy: 0, scale: 1 }

const SHORTEST_SEC = 0.001

const lengthOf = (animation: ClipAnimation, clip: ShownClip) =>
  Math.max(SHORTEST_SEC, Math.min(animation.durationSec, clip.durationSec))

/** Where a clip is so many seconds after its start. */
export function animationAt<Value>(
  math: Arithmetic<Value>,
  clip: ShownClip,
  sec: Value,
): Place<Value> {
  const { minus, times, over, power, cos, clamp } = math
  const { transition, exit, durationSec } = clip
  let coming: Place<Value | number> = IN_PLACE
  let going: Place<Value | number> = IN_PLACE
  if (transition) {
    const done = clamp(over(sec, lengthOf(transition, clip)), 0, 1)
    const left = minus(1, done)
    const { overshoots } = entranceOf(transition.kind)
    const away = overshoots ? times(left, cos(times(1.5 * Math.PI, done))) : power(left, 2)
    coming = placeOf(math, transition.kind, away)
  }
  if (exit) {
    const length = lengthOf(exit, clip)
    const done = clamp(over(minus(sec, durationSec - length), length), 0, 1)
    going = placeOf(math, exit.kind, power(done, 2))
  }
  return {
    dx: minus(coming.dx, going.dx),
    dy: minus(coming.dy, going.dy),
    scale: times(coming.scale, going.scale),
  }
}

/** `away` is 0 in the clip's place, and 1 where it comes from. */
function placeOf<Value>(
  { plus, times }: Arithmetic<Value>,
  kind: TransitionKind,
  away: Value,
): Place<Value> {
  const { x = 0, y = 0, scale = 1 } = entranceOf(kind)
  return { dx: times(x, away), dy: times(y, away), scale: plus(1, times(scale - 1, away)) }
}
