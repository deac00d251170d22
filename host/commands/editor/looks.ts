import { clamp, clamp01 } from '../../../common/arithmetic'
import type { ChromaKey, ClipEffect, ColorGrade, ExportVisual } from '../../../common/editor'
import { rounded } from '../../lib/media/filters'

/** The colours of the finished video; transparent pictures stay so. */
export const CANVAS_COLOURS = 'out_color_matrix=bt709:out_range=tv,format=yuv420p|yuva420p'

const DEFAULT_KEY_COLOUR = '00d400'

/**
 * Makes a colour transparent. The filter measures colours as old television had them, and forgets
 * what was transparent before; so only what it finds is taken. The name keeps its streams apart.
 */
function chromaFilter({ color, similarity, blend }: ChromaKey, name: string) {
  const [hex = DEFAULT_KEY_COLOUR] = /^[\da-f]{6}$/i.exec(color.replace('#', '')) ?? []
  const key = `chromakey=0x${hex}:${rounded(clamp(similarity, 0.001, 1))}:${rounded(clamp01(blend))}`
  return [
    `format=yuva420p,split=3[${name}shown][${name}own][${name}keyed]`,
    `[${name}own]alphaextract[${name}before]`,
    `[${name}keyed]scale=out_color_matrix=bt601:out_range=tv,format=yuva420p,${key},alphaextract[${name}left]`,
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

const WARMTH_GAIN = 0.3

const colorFilters = ({ brightness, contrast, saturation, warmth }: ColorGrade) => [
  ...(brightness === 1 ? [] : [scaled(brightness, brightness, brightness)]),
  ...(contrast === 1 ? [] : [linear(contrast, 127.5 * (1 - contrast))]),
  ...(saturation === 1 ? [] : [mixed(between(GREY, SAME, saturation))]),
  ...(warmth === 0 ? [] : [scaled(1 + WARMTH_GAIN * warmth, 1, 1 - WARMTH_GAIN * warmth)]),
]

type Effects = { [Kind in ClipEffect['kind']]?: (intensity: number, name: string) => string }

const COLOUR_EFFECTS: Effects = {
  grayscale: (intensity) => mixed(between(SAME, GREY, intensity)),
  sepia: (intensity) => mixed(between(SAME, SEPIA, intensity)),
  hue(intensity) {
    const angle = 2 * Math.PI * intensity
    return mixed(sum([1, between(GREY, SAME, Math.cos(angle))], [Math.sin(angle), TURNED]))
  },
  invert: (intensity) => linear(1 - 2 * intensity, 255 * intensity),
}

const BLUR_SIGMA = 12

const PICTURE_EFFECTS: Effects = {
  blur(intensity) {
    const sigma = BLUR_SIGMA * intensity
    // The planes of the colours have half the size.
    return `gblur=${rounded(sigma)}:planes=9,gblur=${rounded(sigma / 2)}:planes=6`
  },
}

/** These stay as they are while a clip zooms, so that they are added to every frame. */
const FIXED_EFFECTS: Effects = {
  // The filter makes all opaque.
  vignette: (intensity, name) =>
    [
      `format=yuva420p,split[${name}light][${name}own]`,
      `[${name}own]alphaextract[${name}edge]`,
      `[${name}light]vignette=${rounded((intensity * Math.PI) / 2)}[${name}dark]`,
      `[${name}dark][${name}edge]alphamerge`,
    ].join(';'),
  grain(intensity) {
    const strength = rounded(40 * intensity)
    return `noise=c0s=${strength}:c1s=${strength}:c2s=${strength}:allf=t` // not in what is transparent
  },
}

const effectFilters = (effects: Effects, fx: ClipEffect | undefined, name: string) => {
  const intensity = clamp01(fx?.intensity ?? 0)
  const effect = fx && intensity > 0 && effects[fx.kind]?.(intensity, name)
  return effect ? [effect] : []
}

/** What changes the look of a picture, whatever its time. */
export function lookFilters({ chroma, color, fx }: ExportVisual, name: string) {
  const colours = [
    ...(color ? colorFilters(color) : []),
    ...effectFilters(COLOUR_EFFECTS, fx, name),
  ]
  return [
    ...(chroma ? [chromaFilter(chroma, name)] : []),
    ...(colours.length > 0
      ? [
          'scale=in_color_matrix=bt709:in_range=tv,format=bgr24|rgba',
          ...colours,
          `scale=${CANVAS_COLOURS}`,
        ]
      : []),
    ...effectFilters(PICTURE_EFFECTS, fx, name),
  ]
}

export const fixedEffectFilters = ({ fx }: ExportVisual, name: string) =>
  effectFilters(FIXED_EFFECTS, fx, name)
