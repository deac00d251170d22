import { animationAt } from '../../../common/editor/animations'
import { isFootprintMotion, motionAt } from '../../../common/editor/motions'
import { EXPRESSIONS } from '../../lib/media/expressions'
import type { Layer } from './layers'

/*
 * How clips move, in expressions that FFmpeg evaluates for every frame. Their `t` is the time on the
 * timeline.
 */

const { plus, minus, times } = EXPRESSIONS

type Clip = Layer['clip']

const secOf = ({ start_sec }: Clip) => minus('t', start_sec)

/** A clip by the names that it has in the editor. */
export function editorClip({ duration_sec, fade_in_sec, fade_out_sec, visual }: Clip) {
  const { motion, transition, exit } = visual
  return {
    durationSec: duration_sec,
    fadeInSec: fade_in_sec,
    fadeOutSec: fade_out_sec,
    motion,
    transition: transition && { kind: transition.kind, durationSec: transition.duration_sec },
    exit: exit && { kind: exit.kind, durationSec: exit.duration_sec },
  }
}

function motionOf(clip: Clip) {
  const { draw_w: width, draw_h: height } = clip.visual
  return motionAt(EXPRESSIONS, editorClip(clip), secOf(clip), { width, height })
}

/** Its frame moves together with the picture. */
const isShaking = ({ visual: { motion } }: Clip) =>
  motion !== undefined && !isFootprintMotion(motion.kind)

/** By how much a clip is larger all the time, so that its edges stay out of sight. */
export const shakeRoom = (clip: Clip) => (isShaking(clip) ? Number(motionOf(clip).scale) : 1)

/** How large a clip is, and how far from its place in pixels; 1, 0 and 0 for one that never moves. */
export function movementOf(clip: Clip, canvas: { width: number; height: number }) {
  const { pivot_x = 0, pivot_y = 0 } = clip.visual
  const { scale, dx, dy } = animationAt(EXPRESSIONS, editorClip(clip), secOf(clip))
  const shake = isShaking(clip) ? motionOf(clip) : { dx: 0, dy: 0 }
  const aside = minus(1, scale)
  return {
    scale,
    x: plus(times(canvas.width, dx), times(pivot_x, aside), shake.dx),
    y: plus(times(canvas.height, dy), times(pivot_y, aside), shake.dy),
  }
}

/** Gives every frame a size of its own. With threads, their start for each takes most of the time. */
export const resizeFilter = (width: string, height: string) =>
  `scale='${width}':'${height}':eval=frame:threads=1`

/**
 * Moves a picture of a known size within its frame. The zoom filter of FFmpeg does it in steps of two
 * pixels, which looks like trembling; here its middle stays where it is.
 */
export function zoomFilters(clip: Clip, width: number, height: number) {
  const { scale, dx, dy } = motionOf(clip)
  if (scale === 1 || isShaking(clip)) return []
  const margin = (size: number) => `round(${times(size / 2, minus(scale, 1))})`
  const larger = (size: number) => `max(${size},${size}+2*${margin(size)})`
  return [
    resizeFilter(larger(width), larger(height)),
    `crop=${width}:${height}:'${minus(margin(width), dx)}':'${minus(margin(height), dy)}':exact=1`,
  ]
}
