import { clamp01 } from '../arithmetic'

/** Neutral at 1, 1, 1 and 0. */
export interface ColorGrade {
  brightness: number
  contrast: number
  saturation: number
  /** -1 to 1. */
  warmth: number
}

export const NEUTRAL_GRADE: ColorGrade = { brightness: 1, contrast: 1, saturation: 1, warmth: 0 }

/** No effect has these: the page has a single filter for warmth, and the others do nothing at 1. */
type GradeFilter = 'brightness' | 'contrast' | 'saturate' | 'warmth'

/** These do nothing at 0, as an effect without strength. */
type EffectFilter = 'grayscale' | 'sepia' | 'invert' | 'hue-rotate' | 'blur'

/** What a picture goes through: filters of style sheets, by their names there, and one of our own. */
export type LookFilter = GradeFilter | EffectFilter

export interface LookStep<Filter = LookFilter> {
  filter: Filter
  /** In pixels for a blur, and in degrees for a hue. */
  amount: number
}

/** What an effect is at full intensity; null for those that are painted over the picture. */
const EFFECTS = {
  blur: { filter: 'blur', amount: 12 },
  grayscale: { filter: 'grayscale', amount: 1 },
  sepia: { filter: 'sepia', amount: 1 },
  invert: { filter: 'invert', amount: 1 },
  hue: { filter: 'hue-rotate', amount: 360 },
  vignette: null,
  grain: null,
} satisfies Record<string, LookStep<EffectFilter> | null>

export type EffectKind = keyof typeof EFFECTS

/** In the order in which they are offered. */
export const EFFECT_KINDS = Object.keys(EFFECTS) as EffectKind[]

export interface ClipEffect {
  kind: EffectKind
  /** 0 to 1. */
  intensity: number
}

/** How strong an effect is at first: at full intensity, the hue has turned until it is back where it was. */
export const firstIntensity = (kind: EffectKind) => (kind === 'hue' ? 0.5 : 1)

/** Page and host each have a painter for these. */
export type PaintedKind = {
  [Kind in EffectKind]: (typeof EFFECTS)[Kind] extends null ? Kind : never
}[EffectKind]

const isPainted = (kind: EffectKind): kind is PaintedKind => EFFECTS[kind] === null

/** A vignette begins at this share of the way from the middle to a corner, where it is darkest. */
export const VIGNETTE = { from: 0.35, darkest: 0.85 }

/** How much of a picture with grain is noise. */
export const GRAIN = 0.22

/** The filters of a grade, in their order. */
const GRADING: [part: keyof ColorGrade, filter: GradeFilter][] = [
  ['brightness', 'brightness'],
  ['contrast', 'contrast'],
  ['saturation', 'saturate'],
  ['warmth', 'warmth'],
]

const gradeSteps = (grade: ColorGrade): LookStep[] =>
  GRADING.filter(([part]) => grade[part] !== NEUTRAL_GRADE[part]).map(([part, filter]) => ({
    filter,
    amount: grade[part],
  }))

export const isNeutralGrade = (grade: ColorGrade) => gradeSteps(grade).length === 0

function effectSteps({ kind, intensity }: ClipEffect): LookStep[] {
  const step: LookStep | null = EFFECTS[kind]
  const share = clamp01(intensity)
  return step && share > 0 ? [{ ...step, amount: share * step.amount }] : []
}

/** A clip as far as it tells what its picture goes through. */
export interface Look {
  color?: ColorGrade
  fx?: ClipEffect
}

/** What the picture of a clip goes through, one after the other. */
export const lookSteps = ({ color, fx }: Look): LookStep[] => [
  ...(color ? gradeSteps(color) : []),
  ...(fx ? effectSteps(fx) : []),
]

/** What is painted over the picture of a clip after that, if anything. */
export function paintingOf({ fx }: Look) {
  if (!fx || !isPainted(fx.kind)) return
  const intensity = clamp01(fx.intensity)
  return intensity > 0 ? { kind: fx.kind, intensity } : undefined
}

/** How much of its red, green and blue a picture keeps. */
export const warmthGains = (warmth: number) => [1 + 0.3 * warmth, 1, 1 - 0.3 * warmth] as const

/** How a canvas writes each filter. It has `scale` pixels for one of the design. */
const CANVAS_FILTERS: Record<LookFilter, (amount: number, scale: number) => string> = {
  brightness: (gain) => `brightness(${gain})`,
  contrast: (gain) => `contrast(${gain})`,
  saturate: (amount) => `saturate(${amount})`,
  warmth: () => 'url(#ve-warmth)', // a filter of the page, with `warmthMatrix`
  grayscale: (amount) => `grayscale(${amount})`,
  sepia: (amount) => `sepia(${amount})`,
  invert: (amount) => `invert(${amount})`,
  'hue-rotate': (degrees) => `hue-rotate(${degrees}deg)`,
  blur: (radius, scale) => `blur(${radius * scale}px)`,
}

/** The same as the filter of a canvas. */
export const clipFilterText = (clip: Look, scale = 1): string =>
  lookSteps(clip)
    .map(({ filter, amount }) => CANVAS_FILTERS[filter](amount, scale))
    .join(' ') || 'none'

export function warmthMatrix(warmth: number): string {
  const [red, green, blue] = warmthGains(warmth)
  return `${red} 0 0 0 0 0 ${green} 0 0 0 0 0 ${blue} 0 0 0 0 0 1 0`
}
