import { NUMBERS } from '../../../common/arithmetic'
import {
  effectOf,
  effectSecOf,
  type FreeformEffect,
  type MovingLayer,
  movementAt,
} from '../../../common/titles/effects'
import type { FreeformLayer } from '../../../common/titles/freeformConfig'
import { EXPRESSIONS } from '../../lib/media/expressions'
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

/** A layer, and when it shows in the video. */
export type ShownLayer = FreeformLayer & MovingLayer

/** A layer comes and goes; in between nothing changes. */
export function changesOf(layer: ShownLayer): Change[] {
  const secs = effectSecOf(layer)
  return [layer.from, layer.to - secs].map((startSec) => ({ startSec, secs }))
}

/** The picture of a layer while it comes, stays and goes, and the place where it is laid. */
export function moveLayer(layer: ShownLayer, input: number, area: Area, video: Video) {
  const { plus, times } = EXPRESSIONS
  const { dx, dy, scale, reveal } = movementAt(EXPRESSIONS, layer, 't')
  const [x, y] = [layer.x * video.width, layer.y * video.height]
  const frames = framesFor(changesOf(layer), video.fps)
  let picture = `[${input}:v]${FREE_COLOURS},${frames}`
  if (reveal !== 1) {
    const place = { x, y, width: layer.width * video.width, rotation: layer.rotation }
    const mask = revealMask(place, area, reveal, frames)
    picture += `[whole${input}];${mask}[mask${input}];[whole${input}][mask${input}]blend=c3_mode=multiply`
  }
  const size = (full: string) => `'max(2,round(${times(full, scale)}))'`
  const resize = scale === 1 ? [] : [`scale=w=${size('iw')}:h=${size('ih')}:eval=frame`]
  // What is scaled is so around the middle of the layer. FFmpeg drops fractions of a place.
  const scaledX = `${rounded(x + 0.5)}+${rounded(area.x - x)}*w/${area.width}`
  const scaledY = `${rounded(y + 0.5)}+${rounded(area.y - y)}*h/${area.height}`
  return {
    picture: [picture, ...resize, ...fadesOf(layer).map(fadeFilter)].join(),
    x: plus(scaledX, times(video.width, dx)),
    y: plus(scaledY, times(video.height, dy)),
  }
}

/** What `opacity` says of a movement, FFmpeg does by a filter of its own. */
function fadesOf(layer: ShownLayer) {
  const secsOf = (effect: FreeformEffect) => effectSecOf(layer) * (effectOf(effect).fade ?? 0)
  const [secsIn, secsOut] = [secsOf(layer.effectIn), secsOf(layer.effectOut)]
  const fades: Fade[] = [
    { type: 'in', startSec: layer.from, secs: secsIn },
    { type: 'out', startSec: layer.to - secsOut, secs: secsOut },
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
      return waypointsOf(layer).flatMap((moved) =>
        [area[axis], area[axis] + area[length]].map(
          (edge) => middle + moved[`d${axis}`] * whole + moved.scale * (edge - middle),
        ),
      )
    })
    const start = 2 * Math.floor(Math.max(0, Math.min(...edges) - 1) / 2)
    return [start, 2 * Math.ceil(Math.min(whole, Math.max(...edges) + 1) / 2) - start] as const
  }
  const [[x, width], [y, height]] = [reach('x', 'width'), reach('y', 'height')]
  return { x, y, width, height }
}

const SHARES = Array.from({ length: 11 }, (_, index) => index / 10)

/** Where a layer is at some moments of its way in and out, close to each other. */
const waypointsOf = (layer: ShownLayer) =>
  changesOf(layer).flatMap(({ startSec, secs }) =>
    SHARES.map((share) => movementAt(NUMBERS, layer, startSec + share * secs)),
  )
