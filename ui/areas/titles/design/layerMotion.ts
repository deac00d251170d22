import { clampNumber } from '../../../../common/configValues'
import {
  type FreeformConfig,
  type FreeformEffect,
  type FreeformLayer,
  layerTiming,
} from '../../../../common/titles/freeformConfig'

// For the video, the host moves the pictures of the layers in the same way.

/** How a layer is drawn at one moment. */
export interface FreeformFrame {
  visible: boolean
  /** Multiplies the layer's own. */
  opacity: number
  /** How far the layer is from its place, as fractions of the frame. */
  dx: number
  dy: number
  scale: number
  /** How much of the layer's width shows, from its left. */
  reveal: number
}

type Movement = Omit<FreeformFrame, 'visible'>

const EFFECT_SEC = 0.5
const SLIDE_DISTANCE = 0.35
/** How far a layer that pops up grows beyond its size. */
const OVERSHOOT = 1.70158

const easeOutCubic = (progress: number) => 1 - (1 - progress) ** 3
const easeOutBack = (progress: number) =>
  1 + (OVERSHOOT + 1) * (progress - 1) ** 3 + OVERSHOOT * (progress - 1) ** 2

const IN_PLACE: Movement = { opacity: 1, dx: 0, dy: 0, scale: 1, reveal: 1 }

/** How an effect shows a layer that is on its way from nowhere (0) to its place (1). */
export function effectCurve(effect: FreeformEffect, progress: number): Movement {
  const away = SLIDE_DISTANCE * (1 - easeOutCubic(progress))
  const movements: Record<FreeformEffect, Partial<Movement>> = {
    none: {},
    fade: { opacity: progress },
    'slide-left': { opacity: progress, dx: -away },
    'slide-right': { opacity: progress, dx: away },
    'slide-up': { opacity: progress, dy: away },
    'slide-down': { opacity: progress, dy: -away },
    zoom: { opacity: progress, scale: 0.6 + 0.4 * easeOutCubic(progress) },
    pop: { opacity: Math.min(1, 2 * progress), scale: 0.3 + 0.7 * easeOutBack(progress) },
    reveal: { reveal: easeOutCubic(progress) },
  }
  return { ...IN_PLACE, ...movements[effect] }
}

/** How a layer is drawn at this second of the video. */
export function freeformFrameAt(
  config: FreeformConfig,
  layer: FreeformLayer,
  sec: number,
): FreeformFrame {
  const { from, to } = layerTiming(config, layer)
  if (sec < from || sec >= to) return { ...IN_PLACE, visible: false, opacity: 0 }
  const effectSec = Math.min(EFFECT_SEC, (to - from) / 2)
  const coming = effectCurve(layer.effectIn, clampNumber((sec - from) / effectSec, 0, 1, 1))
  const going = effectCurve(layer.effectOut, clampNumber((to - sec) / effectSec, 0, 1, 1))
  return {
    visible: true,
    opacity: coming.opacity * going.opacity,
    dx: coming.dx + going.dx,
    dy: coming.dy + going.dy,
    scale: coming.scale * going.scale,
    reveal: Math.min(coming.reveal, going.reveal),
  }
}
