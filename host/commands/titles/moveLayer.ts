import type { FreeformEffect, FreeformLayer } from '../../../common/titles/freeformConfig'
import { rounded } from '../../lib/media/filters'
import type { Area } from '../../overlay/cutOut'
import { revealMask } from './revealMask'
import {
  type Change,
  type Fade,
  FREE_COLOURS,
  fadeFilter,
  framesFor,
  type Video,
} from './templateEffect'

// While a title is designed, the page moves its layers in the same way.

const EFFECT_SEC = 0.5

/** How far a layer that pops up grows beyond its size. */
const OVERSHOOT = 1.70158

/** In sizes of the layer, with some room. */
const MOST_GROWN = 1.1

export interface ShownLayer extends FreeformLayer {
  /** When it shows, in seconds of the video. */
  from: number
  to: number
}

const effectSecOf = ({ from, to }: ShownLayer) => Math.min(EFFECT_SEC, (to - from) / 2)

/** A layer comes and goes; in between nothing changes. */
export function changesOf(layer: ShownLayer): Change[] {
  const secs = effectSecOf(layer)
  return [layer.from, layer.to - secs].map((startSec) => ({ startSec, secs }))
}

/** From 0 to 1, ever slower. */
const easeOut = (progress: string) => `(1-pow(1-${progress},3))`

/** The same, but beyond 1 and back. */
const easeBack = (progress: string) =>
  `(1+${1 + OVERSHOOT}*pow(${progress}-1,3)+${OVERSHOOT}*pow(${progress}-1,2))`

/** How a layer moves in or out; `progress` goes from 0 to 1 until it is in its place, or back. */
interface Move {
  effect: FreeformEffect
  progress: string
}

/** The picture of a layer while it comes, stays and goes, and the place where it is laid. */
export function moveLayer(layer: ShownLayer, input: number, area: Area, video: Video) {
  const { from, to, effectIn, effectOut, rotation } = layer
  const effectSec = effectSecOf(layer)
  const progress = (time: string) => `clip((${time})/${rounded(effectSec)},0,1)`
  const moves: Move[] = [
    { effect: effectIn, progress: progress(`t-${rounded(from)}`) },
    { effect: effectOut, progress: progress(`${rounded(to)}-t`) },
  ]
  const [x, y] = [layer.x * video.width, layer.y * video.height]
  const frames = framesFor(changesOf(layer), video.fps)
  let picture = `[${input}:v]${FREE_COLOURS},${frames}`
  const shares = moves.flatMap(({ effect, progress }) =>
    effect === 'reveal' ? easeOut(progress) : [],
  )
  if (shares.length > 0) {
    const shown = shares.reduce((one, other) => `min(${one},${other})`)
    const mask = revealMask(
      { x, y, width: layer.width * video.width, rotation },
      area,
      shown,
      frames,
    )
    picture += `[whole${input}];${mask}[mask${input}];[whole${input}][mask${input}]blend=c3_mode=multiply`
  }
  // What is scaled is so around the middle of the layer. FFmpeg drops fractions of a place.
  const scaledX = `${rounded(x + 0.5)}+${rounded(area.x - x)}*w/${area.width}`
  const scaledY = `${rounded(y + 0.5)}+${rounded(area.y - y)}*h/${area.height}`
  return {
    picture: [picture, ...grow(moves), ...fadesOf(layer, effectSec).map(fadeFilter)].join(),
    x: [scaledX, ...slide(moves, 'x', video.width)].join('+'),
    y: [scaledY, ...slide(moves, 'y', video.height)].join('+'),
  }
}

const SCALES: Partial<Record<FreeformEffect, (progress: string) => string>> = {
  zoom: (progress) => `(0.6+0.4*${easeOut(progress)})`,
  pop: (progress) => `(0.3+0.7*${easeBack(progress)})`,
}

function grow(moves: Move[]) {
  const scales = moves.flatMap(({ effect, progress }) => SCALES[effect]?.(progress) ?? [])
  if (scales.length === 0) return []
  const size = (full: string) => `'max(2,round(${[full, ...scales].join('*')}))'`
  return [`scale=w=${size('iw')}:h=${size('ih')}:eval=frame`]
}

/** From where a layer slides into its place, in sizes of the frame. */
const SLIDES: Partial<Record<FreeformEffect, { x?: number; y?: number }>> = {
  'slide-left': { x: -0.35 },
  'slide-right': { x: 0.35 },
  'slide-up': { y: 0.35 },
  'slide-down': { y: -0.35 },
}

const slide = (moves: Move[], axis: 'x' | 'y', size: number) =>
  moves.flatMap(({ effect, progress }) => {
    const distance = SLIDES[effect]?.[axis]
    return distance ? `${rounded(distance * size)}*(1-${easeOut(progress)})` : []
  })

/** All that moves also fades; what pops up does so in half the time. */
function fadesOf({ from, to, effectIn, effectOut }: ShownLayer, effectSec: number) {
  const secsOf = (effect: FreeformEffect) =>
    effect === 'none' || effect === 'reveal' ? 0 : effect === 'pop' ? effectSec / 2 : effectSec
  const fades: Fade[] = [
    { type: 'in', startSec: from, secs: secsOf(effectIn) },
    { type: 'out', startSec: to - secsOf(effectOut), secs: secsOf(effectOut) },
  ]
  return fades.filter(({ secs }) => secs > 0)
}

/** The part of the frame that is never left by the layers on their way. */
export function canvasOf(
  layers: ShownLayer[],
  areaOf: (input: number) => Area,
  video: Video,
): Area {
  const reach = (axis: 'x' | 'y', length: 'width' | 'height') => {
    const whole = video[length]
    const edges = layers.flatMap((layer, index) => {
      const area = areaOf(index + 1)
      const middle = layer[axis] * whole
      const ways = [layer.effectIn, layer.effectOut].map((effect) => SLIDES[effect]?.[axis] ?? 0)
      return [area[axis], area[axis] + area[length]].flatMap((edge) => [
        middle + MOST_GROWN * (edge - middle),
        ...[0, ...ways].map((way) => edge + way * whole),
      ])
    })
    const start = 2 * Math.floor(Math.max(0, Math.min(...edges)) / 2)
    return [start, 2 * Math.ceil(Math.min(whole, Math.max(...edges)) / 2) - start] as const
  }
  const [[x, width], [y, height]] = [reach('x', 'width'), reach('y', 'height')]
  return { x, y, width, height }
}
