import type { Arithmetic } from '../arithmetic'

/** How a layer comes into its place. It leaves in the same way. */
interface Effect {
  /** Where it comes from: so many widths of the frame right of its place. */
  x?: number
  /** So many heights of the frame below its place. */
  y?: number
  /** Its size at first, when 1 is its own. */
  scale?: number
  /** It goes a tenth too far, and back. */
  overshoots?: boolean
  /** Within which share of the time it fades in. */
  fade?: number
  /** Its left side shows first. */
  reveals?: boolean
}

/** Screen and video both follow this table. A new effect needs a line here, and a name in `ui/i18n/`. */
const EFFECTS = {
  none: {},
  fade: { fade: 1 },
  'slide-left': { x: -0.35, fade: 1 },
  'slide-right': { x: 0.35, fade: 1 },
  'slide-up': { y: 0.35, fade: 1 },
  'slide-down': { y: -0.35, fade: 1 },
  zoom: { scale: 0.6, fade: 1 },
  pop: { scale: 0.3, overshoots: true, fade: 0.5 },
  reveal: { reveals: true },
} satisfies Record<string, Effect>

export type FreeformEffect = keyof typeof EFFECTS

/** In the order in which they are offered. */
export const FREEFORM_EFFECTS = Object.keys(EFFECTS) as FreeformEffect[]

export const effectOf = (name: FreeformEffect): Effect => EFFECTS[name]

/** A layer that is seen between two seconds of the video. */
export interface MovingLayer {
  from: number
  to: number
  effectIn: FreeformEffect
  effectOut: FreeformEffect
}

const EFFECT_SEC = 0.5
/** The end of the title may leave a layer no time at all. */
const SHORTEST_SEC = 0.001

/** How long a layer comes, and then goes. */
export const effectSecOf = ({ from, to }: MovingLayer) =>
  Math.max(SHORTEST_SEC, Math.min(EFFECT_SEC, (to - from) / 2))

/** How a layer is drawn at one moment; in its place, all is 0 or 1. */
export interface Movement<Value> {
  /** How far it is from its place, as fractions of the frame. */
  dx: Value
  dy: Value
  scale: Value
  /** How much of its width shows, from its left. */
  reveal: Value
  /** Multiplies its own. */
  opacity: Value
}

/** How a layer moves while it is seen, at a second of the video. */
export function movementAt<Value>(
  math: Arithmetic<Value>,
  layer: MovingLayer,
  sec: Value,
): Movement<Value> {
  const { plus, minus, times, over, clamp } = math
  const progress = (secs: Value) => clamp(over(secs, effectSecOf(layer)), 0, 1)
  const coming = onItsWay(math, layer.effectIn, progress(minus(sec, layer.from)))
  const going = onItsWay(math, layer.effectOut, progress(minus(layer.to, sec)))
  return {
    dx: plus(coming.dx, going.dx),
    dy: plus(coming.dy, going.dy),
    scale: times(coming.scale, going.scale),
    reveal: times(coming.reveal, going.reveal),
    opacity: times(coming.opacity, going.opacity),
  }
}

const OVERSHOOT = 1.70158

/** `progress` is 0 where a layer comes from, and 1 in its place. */
function onItsWay<Value>(
  { plus, minus, times, over, power, clamp }: Arithmetic<Value>,
  name: FreeformEffect,
  progress: Value,
): Movement<Value | number> {
  const { x = 0, y = 0, scale = 1, overshoots, fade, reveals } = effectOf(name)
  const left = minus(1, progress)
  const away = overshoots
    ? plus(times(1 + OVERSHOOT, power(left, 3)), times(-OVERSHOOT, power(left, 2)))
    : power(left, 3)
  return {
    dx: times(x, away),
    dy: times(y, away),
    scale: plus(1, times(scale - 1, away)),
    reveal: reveals ? clamp(minus(1, away), 0, 1) : 1,
    opacity: fade ? clamp(over(progress, fade), 0, 1) : 1,
  }
}
