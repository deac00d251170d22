import { clampHoldSec, clampNumber, clampStartSec, isObject, textOr } from '../configValues'
import { parseJsonOrNull } from '../parseJsonOrNull'
import { FREEFORM_EFFECTS, type FreeformEffect } from './effects'

/** A title of the user's own design. Later layers lie above earlier ones. */
export interface FreeformConfig {
  startSec: number
  holdSec: number
  layers: FreeformLayer[]
  /** What one video says in place of the layers' own texts: JSON of an object, by the layers' ids. */
  texts: string
}

/**
 * Places and sizes are fractions of the frame. Lengths of the look, such as `fontSize`, are pixels of
 * `DESIGN_CANVAS`.
 */
export interface FreeformLayer {
  id: string
  kind: (typeof LAYER_KINDS)[number]
  role: LayerRole
  /** The user's own label. */
  name: string
  /** Where the layer's middle lies. */
  x: number
  y: number
  width: number
  /** In degrees, clockwise. */
  rotation: number
  opacity: number
  text: string
  fontSize: number
  fontWeight: (typeof FREEFORM_FONT_WEIGHTS)[number]
  lineHeight: number
  /** In widths of the letter m. */
  letterSpacing: number
  color: string
  align: (typeof ALIGNMENTS)[number]
  strokeColor: string
  strokeWidth: number
  /** The colour behind a text, or that of a box; empty for none. */
  background: string
  image: string
  /** Shows the image as a circle. */
  round: boolean
  cropLeft: number
  cropTop: number
  cropRight: number
  cropBottom: number
  /** Of a box, or the room that a text has; the others are as high as what they hold. */
  height: number
  /** Where in its room a text stands. One that is too long for it gets smaller letters. */
  stands: (typeof STANDS)[number]
  /** The text that it makes room for where it stands, by its id; empty for none. */
  makesRoomFor: string
  /** The texts that a box or an image goes with, by their ids: it is seen when one of them is. */
  goesWith: string[]
  /** How far it reaches beyond these texts; null where it has a place and a size of its own. */
  around: Surround | null
  /** The lower colour of a box that changes from one to the other. */
  fill2: string
  /** Such a box begins transparent. */
  fadeTop: boolean
  radius: number
  shadow: boolean
  /** Seconds after the title's start. */
  start: number
  /** In seconds. */
  duration: number
  effectIn: FreeformEffect
  effectOut: FreeformEffect
}

/** In pixels of the design. */
export interface Surround {
  above: number
  below: number
  /** Null for a layer that keeps its width. */
  beside: number | null
}

/**
 * What a text is in its design. The user writes the titles. A label is the design's own, and is posted beside
 * them. Details, such as the name of who comments, are no place for a title.
 */
export type LayerRole = (typeof LAYER_ROLES)[number]

const LAYER_KINDS = ['text', 'image', 'box'] as const
const LAYER_ROLES = ['title', 'label', 'detail'] as const
/** In designs of earlier versions, only the ids of these layers tell what they are. */
const EARLIER_ROLES = new Map<string, LayerRole>([
  ['news-label', 'label'],
  ['comment-user', 'detail'],
  ['comment-likes', 'detail'],
])
/**
 * A free text has no room and is as high as it is; words that are too long get smaller letters. One that is `set`
 * keeps its letters and its width, as all did in earlier versions.
 */
const STANDS = ['free', 'set', 'top', 'bottom'] as const
const ALIGNMENTS = ['left', 'center', 'right'] as const
export const FREEFORM_FONT_WEIGHTS = [500, 600, 700, 800, 900] as const

export const MOST_LAYERS = 8
/** As far as from one end of the frame to the other. */
const MOST_BEYOND = 1920

const DEFAULT_LAYERS = [
  {
    id: 'title',
    name: 'Tiêu đề',
    y: 0.625,
    width: 0.68,
    height: 0.2,
    stands: 'bottom',
    text: 'Tiêu đề của bạn',
    fontSize: 72,
    lineHeight: 1.2,
    strokeWidth: 12,
    effectOut: 'fade',
  },
  {
    id: 'sub',
    name: 'Dòng phụ',
    y: 0.774,
    width: 0.68,
    height: 0.07,
    stands: 'top',
    text: 'Dòng phụ ngắn gọn',
    fontSize: 44,
    fontWeight: 700,
    background: '#e11d48',
    start: 0.3,
    duration: 4.7,
    effectIn: 'slide-up',
    effectOut: 'fade',
  },
]

export function mergeFreeformConfig(value: unknown): FreeformConfig {
  const { startSec, holdSec, layers, texts } = isObject(value) ? value : {}
  const given = (Array.isArray(layers) ? layers : DEFAULT_LAYERS).slice(0, MOST_LAYERS)
  return {
    startSec: clampStartSec(startSec),
    holdSec: clampHoldSec(holdSec),
    layers: inTodaysPlaces(given).flatMap((layer, index) =>
      isObject(layer) ? mergeFreeformLayer(withItsTexts(layer, given), index) : [],
    ),
    texts: textOr(texts, ''),
  }
}

/** How earlier versions placed the first texts of a design. */
const EARLIER_PLACES = [
  { id: 'title', x: 0.5, y: 0.63, width: 0.76, rotation: 0, fontSize: 74 },
  { id: 'sub', x: 0.5, y: 0.757, width: 0.76, rotation: 0, fontSize: 52 },
]

/** Moves these texts to where they are today, unless the user has placed one of them: they were seen together. */
function inTodaysPlaces(layers: unknown[]): unknown[] {
  const isUntouched = (layer: unknown) => {
    if (!isObject(layer)) return true
    const earlier = EARLIER_PLACES.find(({ id }) => id === layer.id) ?? {}
    return Object.entries(earlier).every(([key, value]) => (layer[key] ?? value) === value)
  }
  if (!layers.every(isUntouched)) return layers
  return layers.map((layer) => {
    const today = isObject(layer) && DEFAULT_LAYERS.find(({ id }) => id === layer.id)
    if (!today) return layer
    const { y, width, height, stands } = today
    return { ...layer, y, width, height, stands }
  })
}

/** What earlier versions offered. Later designs don't belong here. */
const EARLIER_DESIGNS = /^(torn|gradient|intro|news|comment)-/

/** In earlier versions, the papers of a finished design were there without their texts. */
function withItsTexts(layer: Record<string, unknown>, all: unknown[]): Record<string, unknown> {
  const { id, kind, goesWith, start = 0, duration = 5 } = layer
  const design = EARLIER_DESIGNS.exec(textOr(id, ''))?.[0]
  if (!design || goesWith !== undefined || kind === 'text') return layer
  const end = Number(start) + Number(duration)
  const texts = all.filter(isObject).filter((one) => one.kind === 'text')
  const ids = texts.flatMap((one) => (Number(one.start ?? 0) < end ? textOr(one.id, '') : []))
  return { ...layer, goesWith: ids.filter((text) => text.startsWith(design)) }
}

export function mergeFreeformLayer(given: Record<string, unknown>, index: number): FreeformLayer {
  const [cropLeft, cropRight] = clampCropPair(given.cropLeft, given.cropRight)
  const [cropTop, cropBottom] = clampCropPair(given.cropTop, given.cropBottom)
  const id = textOr(given.id, `layer-${index}`)
  return {
    id,
    kind: oneOf(LAYER_KINDS, given.kind, 'text'),
    role: oneOf(LAYER_ROLES, given.role, EARLIER_ROLES.get(id) ?? 'title'),
    name: textOr(given.name, ''),
    x: clampNumber(given.x, 0, 1, 0.5),
    y: clampNumber(given.y, 0, 1, 0.78),
    width: clampNumber(given.width, 0.005, 1, 0.86),
    rotation: clampNumber(given.rotation, -180, 180, 0),
    opacity: clampNumber(given.opacity, 0, 1, 1),
    text: textOr(given.text, ''),
    fontSize: clampNumber(given.fontSize, 16, 300, 84),
    fontWeight: oneOf(FREEFORM_FONT_WEIGHTS, given.fontWeight, 900),
    lineHeight: clampNumber(given.lineHeight, 0.8, 2.5, 1.2),
    letterSpacing: clampNumber(given.letterSpacing, -0.1, 0.5, 0),
    color: textOr(given.color, '#ffffff'),
    align: oneOf(ALIGNMENTS, given.align, 'center'),
    strokeColor: textOr(given.strokeColor, '#000000'),
    strokeWidth: clampNumber(given.strokeWidth, 0, 30, 0),
    background: textOr(given.background, ''),
    image: textOr(given.image, ''),
    round: given.round === true,
    cropLeft,
    cropTop,
    cropRight,
    cropBottom,
    height: clampNumber(given.height, 0.001, 1, 0.12),
    stands: oneOf(STANDS, given.stands, 'set'),
    makesRoomFor: textOr(given.makesRoomFor, ''),
    goesWith: Array.isArray(given.goesWith) ? given.goesWith.filter(isText) : [],
    around: isObject(given.around) ? mergeSurround(given.around) : null,
    fill2: textOr(given.fill2, ''),
    fadeTop: given.fadeTop === true,
    radius: clampNumber(given.radius, 0, 540, 0),
    shadow: given.shadow === true,
    start: clampNumber(given.start, 0, 60, 0),
    duration: clampNumber(given.duration, 0.3, 60, 5),
    effectIn: oneOf(FREEFORM_EFFECTS, given.effectIn, 'none'),
    effectOut: oneOf(FREEFORM_EFFECTS, given.effectOut, 'none'),
  }
}

const isText = (value: unknown) => typeof value === 'string'

const mergeSurround = ({ above, below, beside }: Record<string, unknown>): Surround => ({
  above: clampNumber(above, -MOST_BEYOND, MOST_BEYOND, 0),
  below: clampNumber(below, -MOST_BEYOND, MOST_BEYOND, 0),
  beside: typeof beside === 'number' ? clampNumber(beside, 0, MOST_BEYOND, 0) : null,
})

const oneOf = <Choice>(choices: readonly Choice[], value: unknown, fallback: Choice) =>
  choices.find((choice) => choice === value) ?? fallback

/** How much of each of two opposite sides is cut away; something must remain between them. */
function clampCropPair(from: unknown, to: unknown): [number, number] {
  const pair = [from, to].map((cut) => clampNumber(cut, 0, 0.95, 0)) as [number, number]
  return pair[0] + pair[1] > 0.95 ? [0, 0] : pair
}

/** The texts of one video, by the ids of their layers. */
export function parseLayerTexts(texts: string): Map<string, string> {
  const given = parseJsonOrNull(texts)
  const entries = Object.entries(isObject(given) ? given : {})
  return new Map(entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string'))
}

/** What a layer says in this video. */
export const textOfLayer = ({ texts }: FreeformConfig, { id, text }: FreeformLayer) =>
  parseLayerTexts(texts).get(id) ?? text

/** Whether there is anything of a layer to see. */
export function isLayerDrawable(config: FreeformConfig, layer: FreeformLayer) {
  if (layer.kind === 'image') return layer.image !== ''
  return layer.kind === 'box' || textOfLayer(config, layer).trim() !== ''
}

interface Times {
  from: number
  to: number
}

/** When a layer shows, in seconds of the video. */
export function layerTiming(config: FreeformConfig, layer: FreeformLayer): Times {
  const { startSec } = config
  const texts = config.layers.filter(
    ({ id, kind }) => kind === 'text' && layer.goesWith.includes(id),
  )
  if (texts.length === 0) return ownTiming(config, layer)
  const times = texts
    .filter((text) => isLayerDrawable(config, text))
    .map((text) => ownTiming(config, text))
  if (times.length === 0) return { from: startSec, to: startSec }
  return {
    from: Math.min(...times.map(({ from }) => from)),
    to: Math.max(...times.map(({ to }) => to)),
  }
}

function ownTiming({ startSec, holdSec }: FreeformConfig, layer: FreeformLayer): Times {
  const from = startSec + Math.min(layer.start, holdSec)
  return { from, to: Math.max(from, Math.min(startSec + holdSec, from + layer.duration)) }
}

/** The moment that stands for the whole title in a still picture: its first texts have come, and are still there. */
export const freeformSnapshotSec = ({
  startSec,
  holdSec,
}: Pick<FreeformConfig, 'startSec' | 'holdSec'>) => startSec + Math.min(1, holdSec / 3)
