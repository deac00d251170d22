import {
  type FreeformEffect,
  type FreeformLayer,
  isLayerDrawable,
  layerTiming,
  mergeFreeformConfig,
} from '../../../common/titles/freeformConfig'
import { rounded } from '../../lib/media/filters'
import {
  type Fade,
  FPS,
  fadeFilter,
  framesFor,
  type TemplateEffect,
  VIDEO_COLOURS,
} from './templateEffect'

/** Too short for any frame; the effects would divide by it. */
const SHORTEST_SEC = 0.01

const EFFECT_SEC = 0.5

/** How far a layer slides, in sizes of the frame. */
const SLIDE_DISTANCE = 0.35

/** How far a layer that pops up grows beyond its size. */
const OVERSHOOT = 1.70158

interface ShownLayer extends FreeformLayer {
  /** Which part the page is to draw. */
  state: string
  from: number
  to: number
}

/** Layers that are placed freely, each with its own time, and its own way to come and go. */
export const freeformEffect: TemplateEffect = {
  resolveLayers: (config) => shownLayers(config).map(({ state }) => state),
  buildFilter(width, height, config) {
    const layers = shownLayers(config)
    if (layers.length === 0) return '[bg]null[v]'
    const chains = layers.map((layer, index) => {
      const input = index + 1
      const below = index === 0 ? 'bg' : `v${index}`
      const above = input === layers.length ? 'v' : `v${input}`
      const { filters, x, y } = animate(layer, width, height)
      // Else it waits below the frame. With `enable`, it would also show while FFmpeg reads ahead.
      const shownY = `if(between(t,${rounded(layer.from)},${rounded(layer.to)}),${y},H)`
      return [
        `[${input}:v]${filters.join()}[g${input}]`,
        `[${below}][g${input}]overlay=x='${x}':y='${shownY}':eval=frame[${above}]`,
      ].join(';')
    })
    return chains.join(';')
  },
}

/** The layers that show something, for some time. */
function shownLayers(given: unknown): ShownLayer[] {
  const config = mergeFreeformConfig(given)
  return config.layers
    .map((layer, index) => ({ ...layer, ...layerTiming(config, layer), state: `layer-${index}` }))
    .filter((layer) => isLayerDrawable(config, layer) && layer.to - layer.from >= SHORTEST_SEC)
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

/** What a movement does to the picture of a layer, and to the place where that is laid. */
interface Motion {
  filters?: string[]
  x?: string
  y?: string
}

/** When the picture of a layer that is on began: these have a rate of their own. */
const PICTURE_TIME = `(floor(${FPS}*t+0.01)/${FPS})`

/** The picture of a layer is as large as the frame. */
function animate(layer: ShownLayer, width: number, height: number) {
  const { from, to, effectIn, effectOut } = layer
  const effectSec = Math.min(EFFECT_SEC, (to - from) / 2)
  const progressSince = (time: string) => `clip((${time})/${rounded(effectSec)},0,1)`
  const movesAt = (time: string): Move[] =>
    [
      { effect: effectIn, progress: progressSince(`${time}-${rounded(from)}`) },
      { effect: effectOut, progress: progressSince(`${rounded(to)}-${time}`) },
    ].filter(({ effect }) => effect !== 'none')

  const moves = movesAt('t')
  const isRevealed = moves.some(({ effect }) => effect === 'reveal')
  const motions = [
    isRevealed ? reveal(layer, movesAt(PICTURE_TIME), width) : grow(layer, moves),
    ...moves.map((move) => slide(move, width, height)),
  ]
  const sum = (places: (string | undefined)[]) => places.filter(Boolean).join('+') || '0'
  return {
    filters: [
      VIDEO_COLOURS,
      framesFor([
        { startSec: from, secs: effectSec },
        { startSec: to - effectSec, secs: effectSec },
      ]),
      ...motions.flatMap(({ filters = [] }) => filters),
      ...fadesOf(layer, effectSec).map(fadeFilter),
    ],
    x: sum(motions.map(({ x }) => x)),
    y: sum(motions.map(({ y }) => y)),
  }
}

/** Shows only what is left of a column. The picture moves in a window, which moves against it. */
function reveal({ x, width: share }: ShownLayer, moves: Move[], width: number): Motion {
  const shown = moves
    .map(({ effect, progress }) => (effect === 'reveal' ? easeOut(progress) : '1'))
    .reduce((one, other) => `min(${one},${other})`)
  const left = rounded((x - share / 2) * width)
  const column = `2*trunc((${left}+${rounded(share * width)}*${shown})/2)`
  return {
    filters: ['pad=w=2*iw:h=ih:x=iw:y=0:color=black@0', `crop=w=iw/2:h=ih:x='${column}':y=0`],
    x: `${column}-${width}`,
  }
}

const SCALES: Partial<Record<FreeformEffect, (progress: string) => string>> = {
  zoom: (progress) => `(0.6+0.4*${easeOut(progress)})`,
  pop: (progress) => `(0.3+0.7*${easeBack(progress)})`,
}

/** Scales the picture around the middle of the layer. */
function grow({ x, y }: ShownLayer, moves: Move[]): Motion {
  const scales = moves.flatMap(({ effect, progress }) => SCALES[effect]?.(progress) ?? [])
  if (scales.length === 0) return {}
  const scale = scales.join('*')
  const size = (full: string) => `'max(2,trunc(${full}*${scale}/2)*2)'`
  return {
    filters: [`scale=w=${size('iw')}:h=${size('ih')}:eval=frame`],
    x: `${x}*(W-w)`,
    y: `${y}*(H-h)`,
  }
}

function slide({ effect, progress }: Move, width: number, height: number): Motion {
  const away = `(1-${easeOut(progress)})`
  const [x, y] = [rounded(SLIDE_DISTANCE * width), rounded(SLIDE_DISTANCE * height)]
  const slides: Partial<Record<FreeformEffect, Motion>> = {
    'slide-left': { x: `-${x}*${away}` },
    'slide-right': { x: `${x}*${away}` },
    'slide-up': { y: `${y}*${away}` },
    'slide-down': { y: `-${y}*${away}` },
  }
  return slides[effect] ?? {}
}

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
