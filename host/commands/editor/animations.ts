import { clamp01 } from '../../../common/arithmetic'
import type { MotionKind, TransitionKind } from '../../../common/editor'
import { rounded, secondsArg } from '../../lib/media/filters'
import type { Layer } from './layers'

/*
 * How clips move, in expressions that FFmpeg evaluates for every frame. Their `t` is the time on the
 * timeline.
 */

/** Runs from 0 to 1 within `length` seconds. */
const progress = (from: number, length: number) =>
  `clip((t-${secondsArg(from)})/${secondsArg(Math.max(length, 0.001))},0,1)`

interface Animation {
  kind: TransitionKind
  from: number
  length: number
}

export function enterOf({ start_sec, duration_sec, visual }: Layer['clip']): Animation | undefined {
  const wanted = visual.transition
  const length = Math.min(wanted?.duration_sec ?? 0, duration_sec)
  return wanted && { kind: wanted.kind, from: start_sec, length }
}

export function exitOf({ start_sec, duration_sec, visual }: Layer['clip']): Animation | undefined {
  const wanted = visual.exit
  const length = Math.min(wanted?.duration_sec ?? 0, duration_sec)
  return wanted && { kind: wanted.kind, from: start_sec + duration_sec - length, length }
}

const POP_FROM_SCALE = 0.55
const PUNCH_FROM_SCALE = 1.45
/** A clip that pops in grows too large before it settles. */
const POP_OVERSHOOT_PHASE = 1.5 * Math.PI

const growth = ({ kind }: Animation) =>
  rounded((kind === 'pop' ? POP_FROM_SCALE : PUNCH_FROM_SCALE) - 1)

const isScaling = (animation: Animation | undefined): animation is Animation =>
  animation?.kind === 'pop' || animation?.kind === 'punch'

/** How large a clip is while it pops or punches in or out; null when it never does. */
export function scaleAnimExpr(clip: Layer['clip']) {
  const enter = enterOf(clip)
  const exit = exitOf(clip)
  const factors: string[] = []
  if (isScaling(enter)) {
    const done = progress(enter.from, enter.length)
    const left =
      enter.kind === 'pop'
        ? `(1-${done})*cos(${rounded(POP_OVERSHOOT_PHASE)}*${done})`
        : `pow(1-${done},2)`
    factors.push(`(1+${growth(enter)}*${left})`)
  }
  if (isScaling(exit)) {
    factors.push(`(1+${growth(exit)}*pow(${progress(exit.from, exit.length)},2))`)
  }
  return factors.length === 0 ? null : factors.join('*')
}

/** Where a clip comes from as it slides in; it leaves to the other side. In widths and heights. */
const SLIDES: { [Kind in TransitionKind]?: [x: number, y: number] } = {
  slideLeft: [1, 0],
  slideRight: [-1, 0],
  slideUp: [0, 1],
  slideDown: [0, -1],
}

const SHAKE_PX = 14
const SHAKE_HZ = 6
/** Up and down in another rhythm than sideways. */
const SHAKE_HEIGHT = { hz: SHAKE_HZ * 1.37, phase: 1.1 }

/** How far a clip is from its place, as sums of terms. */
export function offsets(clip: Layer['clip'], canvas: { width: number; height: number }) {
  const { visual, start_sec } = clip
  const x: string[] = []
  const y: string[] = []
  const slide = ({ kind }: Animation, distance: number, eased: string) => {
    const [dx, dy] = SLIDES[kind] ?? [0, 0]
    if (dx !== 0) x.push(`${dx * distance * canvas.width}*${eased}`)
    if (dy !== 0) y.push(`${dy * distance * canvas.height}*${eased}`)
  }
  const enter = enterOf(clip)
  const exit = exitOf(clip)
  if (enter) slide(enter, 1, `pow(1-${progress(enter.from, enter.length)},2)`)
  if (exit) slide(exit, -1, `pow(${progress(exit.from, exit.length)},2)`)

  const scale = scaleAnimExpr(clip)
  if (scale && visual.pivot_x) x.push(`(1-${scale})*${rounded(visual.pivot_x)}`)
  if (scale && visual.pivot_y) y.push(`(1-${scale})*${rounded(visual.pivot_y)}`)

  if (visual.motion?.kind === 'shake') {
    const px = rounded(SHAKE_PX * clamp01(visual.motion.intensity))
    const angle = (hz: number) => `${rounded(2 * Math.PI * hz)}*(t-${secondsArg(start_sec)})`
    x.push(`${px}*sin(${angle(SHAKE_HZ)})`)
    y.push(`${px}*sin(${angle(SHAKE_HEIGHT.hz)}+${SHAKE_HEIGHT.phase})`)
  }
  return { x, y }
}

/** By how much a clip that shakes is larger, so that its edges stay out of sight. */
export const shakeRoom = ({ visual }: Layer['clip']) =>
  visual.motion?.kind === 'shake' ? 1 + 0.06 * clamp01(visual.motion.intensity) : 1

/** Gives every frame a size of its own. With threads, their start for each takes most of the time. */
export const resizeFilter = (width: string, height: string) =>
  `scale='${width}':'${height}':eval=frame:threads=1`

const ZOOM = 0.3
const PULSE = 0.08
const PULSE_HZ = 2

/** By how much a picture grows within its frame, from the progress and the second of its clip. */
const ZOOMS: { [Kind in MotionKind]?: (done: string, second: string) => string } = {
  zoomIn: (done) => `${ZOOM}*${done}`,
  zoomOut: (done) => `${ZOOM}*(1-${done})`,
  kenBurns: (done) => `(0.1+0.2*${done})`,
  pulse: (_, second) => `${PULSE / 2}*(1-cos(${rounded(2 * Math.PI * PULSE_HZ)}*${second}))`,
}
const KEN_BURNS_PAN_PX = { x: 40, y: 25 }

/**
 * Zooms into a picture of a known size. Its own filter for that moves the picture in steps of two
 * pixels, which looks like trembling; here its middle stays where it is.
 */
export function zoomFilters(clip: Layer['clip'], width: number, height: number) {
  const { motion } = clip.visual
  const zoom = motion && ZOOMS[motion.kind]
  const strength = rounded(clamp01(motion?.intensity ?? 0))
  if (!zoom || strength === '0') return []

  const done = progress(clip.start_sec, clip.duration_sec)
  const grown = `${strength}*${zoom(done, `(t-${secondsArg(clip.start_sec)})`)}`
  const margin = (size: number) => `round(${size / 2}*${grown})`
  const pan = (px: number) => (motion.kind === 'kenBurns' ? `+${px}*${strength}*${done}` : '')
  const larger = (size: number) => `max(${size},${size}+2*${margin(size)})`
  return [
    resizeFilter(larger(width), larger(height)),
    `crop=${width}:${height}:'${margin(width)}${pan(KEN_BURNS_PAN_PX.x)}':'${margin(height)}${pan(KEN_BURNS_PAN_PX.y)}':exact=1`,
  ]
}
