import type { ExportVisual } from '../../../common/editor'
import { type ChromaKey, keyOf } from '../../../common/editor/chroma'
import {
  GRAIN,
  type Look,
  type LookFilter,
  lookSteps,
  type PaintedKind,
  paintingOf,
  VIGNETTE,
  warmthGains,
} from '../../../common/editor/looks'
import { mixSeen, rounded } from '../../lib/media/filters'

/** The colours of the finished video. */
export const CANVAS_COLOURS = 'out_color_matrix=bt709:out_range=tv'

/** The same for pictures of red, green and blue, whose greys would else get a tinge of green. */
export const CANVAS_COLOURS_OF_RGB = `flags=bicubic+accurate_rnd:${CANVAS_COLOURS}`

/** How the finished video is stored; transparent pictures stay so. */
export const CANVAS_FORMAT = 'format=yuv420p|yuva420p'

/**
 * Makes a colour transparent. The filter measures colours as old television had them, and forgets
 * what was transparent before; so only what it finds is taken. The name keeps its streams apart.
 */
function chromaFilter(given: ChromaKey, name: string) {
  const { color, similarity, blend } = keyOf(given)
  const hex = color.toString(16).padStart(6, '0')
  const key = `chromakey=0x${hex}:${rounded(similarity)}:${rounded(blend)}`
  return [
    `format=yuva420p,split=3[${name}shown][${name}own][${name}keyed]`,
    `[${name}own]alphaextract[${name}before]`,
    `[${name}keyed]scale=in_color_matrix=bt709:out_color_matrix=bt601,format=yuva420p,${key},alphaextract[${name}left]`,
    `[${name}before][${name}left]blend=all_mode=multiply[${name}alpha]`,
    `[${name}shown][${name}alpha]alphamerge`,
  ].join(';')
}

/** What red, green and blue become of all three, row by row. */
type Matrix = number[]

const PARTS = ['rr', 'rg', 'rb', 'gr', 'gg', 'gb', 'br', 'bg', 'bb']
const SAME = [1, 0, 0, 0, 1, 0, 0, 0, 1]
const GREY = [0.213, 0.715, 0.072, 0.213, 0.715, 0.072, 0.213, 0.715, 0.072]
const SEPIA = [0.393, 0.769, 0.189, 0.349, 0.686, 0.168, 0.272, 0.534, 0.131]
/** What turning the hue by a quarter adds to grey. */
const TURNED = [-0.213, -0.715, 0.928, 0.143, 0.14, -0.283, -0.787, 0.715, 0.072]

const sum = (...terms: [factor: number, matrix: Matrix][]) =>
  SAME.map((_, part) =>
    terms.reduce((total, [factor, matrix]) => total + factor * (matrix[part] ?? 0), 0),
  )

const between = (from: Matrix, to: Matrix, share: number) => sum([1 - share, from], [share, to])

const mixed = (matrix: Matrix) =>
  `colorchannelmixer=${matrix.map((factor, part) => `${PARTS[part]}=${rounded(factor)}`).join(':')}`

const scaled = (red: number, green: number, blue: number) =>
  mixed([red, 0, 0, 0, green, 0, 0, 0, blue])

/** Half a step is added, since the filter cuts off fractions. */
const linear = (gain: number, offset: number) => {
  const value = `val*${rounded(gain)}+${rounded(offset + 0.5)}`
  return `lutrgb=${value}:${value}:${value}`
}

const COLOUR_FILTERS: Record<Exclude<LookFilter, 'blur'>, (amount: number) => string> = {
  brightness: (gain) => scaled(gain, gain, gain),
  contrast: (gain) => linear(gain, 127.5 * (1 - gain)),
  saturate: (amount) => mixed(between(GREY, SAME, amount)),
  warmth: (amount) => scaled(...warmthGains(amount)),
  grayscale: (amount) => mixed(between(SAME, GREY, amount)),
  sepia: (amount) => mixed(between(SAME, SEPIA, amount)),
  invert: (amount) => linear(1 - 2 * amount, 255 * amount),
  'hue-rotate'(degrees) {
    const angle = (degrees * Math.PI) / 180
    return mixed(sum([1, between(GREY, SAME, Math.cos(angle))], [Math.sin(angle), TURNED]))
  },
}

/** With one step, small things would still be seen. */
const gauss = (sigma: number) => `gblur=${rounded(sigma)}:steps=3`

/** The planes of the colours have half the size. */
const blur = (sigma: number) => `${gauss(sigma)}:planes=9,${gauss(sigma / 2)}:planes=6`

const blurClear = (sigma: number) => mixSeen(gauss(sigma))

interface Size {
  width: number
  height: number
}

/** Darkens a picture towards its corners. The mask for it is drawn once, and small, since it has no edges. */
function vignette(intensity: number, { width, height }: Size, name: string) {
  const { from, darkest } = VIGNETTE
  const fromMiddle = (at: string, scale: string, size: number) =>
    `((${at}/${scale}+0.5)/64-1)*${rounded(size / Math.hypot(width, height), 6)}`
  const way = `hypot(${fromMiddle('X', 'SW', width)},${fromMiddle('Y', 'SH', height)})`
  const shade = `'${rounded(255 * darkest * intensity)}*clip((${way}-${from})/${1 - from},0,1)'`
  const black = (size: string) => `color=black:s=${size},format=yuva420p,trim=end_frame=1`
  return [
    `format=yuva420p[${name}lit]`,
    `${black(`${width}x${height}`)}[${name}black]`,
    `${black('128x128')},geq=lum=${shade}:cb=${shade}:cr=${shade},scale=${width}:${height}[${name}shade]`,
    `[${name}lit][${name}black][${name}shade]maskedmerge=planes=7`, // what is transparent stays so
  ].join(';')
}

function grain(intensity: number) {
  const share = GRAIN * intensity
  const mixedWith = (middle: number) => `val*${rounded(1 - share)}+${rounded(middle * share + 0.5)}`
  const [grey, noColour] = [mixedWith(16 + 219 / 2), mixedWith(128)]
  return [
    `lutyuv=${grey}:${noColour}:${noColour}`,
    `noise=c0s=${Math.round(219 * share)}:c0f=t+u`, // not in what is transparent
  ].join()
}

interface Painter {
  /** Over the picture it moves with that; over the frames it changes, and stays as fine however far a clip is zoomed. */
  over: 'picture' | 'frames'
  filter(intensity: number, size: Size, name: string): string
}

const PAINTERS: Record<PaintedKind, Painter> = {
  vignette: { over: 'picture', filter: vignette },
  grain: { over: 'frames', filter: grain },
}

/** Over what the effect of a clip is painted, if it is. */
export function paintedOver(clip: Look) {
  const painting = paintingOf(clip)
  return painting && PAINTERS[painting.kind].over
}

/** Paints the effect of a clip, if it belongs over this. */
export function paintFilters(
  visual: ExportVisual,
  over: Painter['over'],
  size: Size,
  name: string,
) {
  const painting = paintingOf(visual)
  if (!painting || paintedOver(visual) !== over) return []
  return [PAINTERS[painting.kind].filter(painting.intensity, size, name)]
}

/** What changes the look of a picture of this size, whatever its time. */
export function lookFilters(visual: ExportVisual, mayBeClear: boolean, size: Size, name: string) {
  const { chroma } = visual
  const steps = lookSteps(visual)
  const colours = steps.flatMap(({ filter, amount }) =>
    filter === 'blur' ? [] : COLOUR_FILTERS[filter](amount),
  )
  const blurOf = chroma || mayBeClear ? blurClear : blur
  const blurs = steps.flatMap(({ filter, amount }) => (filter === 'blur' ? blurOf(amount) : []))
  return [
    ...(chroma ? [chromaFilter(chroma, name)] : []),
    ...(colours.length > 0
      ? [
          'scale=in_color_matrix=bt709:in_range=tv,format=bgr24|rgba',
          ...colours,
          `scale=${CANVAS_COLOURS_OF_RGB},${CANVAS_FORMAT}`,
        ]
      : []),
    ...blurs,
    ...paintFilters(visual, 'picture', size, name),
  ]
}
