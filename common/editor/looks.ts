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

/** What a picture goes through: filters of style sheets, by their names there, and one of our own. */
export type LookFilter =
  | 'brightness'
  | 'contrast'
  | 'saturate'
  | 'warmth'
  | 'grayscale'
  | 'sepia'
  | 'invert'
  | 'hue-rotate'
  | 'blur'

export interface LookStep {
  filter: LookFilter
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
} satisfies Record<string, LookStep | null>

export type EffectKind = keyof typeof EFFECTS

/** In the order in which they are offered. */
export const EFFECT_KINDS = Object.keys(EFFECTS) as EffectKind[]

export interface ClipEffect {
  kind: EffectKind
  /** 0 to 1. */
  intensity: number
}

export const isOverlayFx = (kind: EffectKind) => EFFECTS[kind] === null

/** A vignette begins at this share of the way from the middle to a corner, where it is darkest. */
export const VIGNETTE = { from: 0.35, darkest: 0.85 }

/** How much of a picture with grain is noise. */
export const GRAIN = 0.22

/** The filters of a grade, in their order. */
const GRADING: [part: keyof ColorGrade, filter: LookFilter][] = [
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

/** How much of its red, green and blue a picture keeps. */
export const warmthGains = (warmth: number) => [1 + 0.3 * warmth, 1, 1 - 0.3 * warmth] as const

const UNITS: Partial<Record<LookFilter, string>> = { blur: 'px', 'hue-rotate': 'deg' }

/**
 * The same as the filter of a canvas, which has `scale` pixels for one of the design. For warmth, the page has a
 * filter with `warmthMatrix`.
 */
export const clipFilterText = (clip: Look, scale = 1): string =>
  lookSteps(clip)
    .map(({ filter, amount }) => {
      if (filter === 'warmth') return 'url(#ve-warmth)'
      const length = filter === 'blur' ? amount * scale : amount
      return `${filter}(${Number(length.toFixed(3))}${UNITS[filter] ?? ''})`
    })
    .join(' ') || 'none'

export function warmthMatrix(warmth: number): string {
  const [red, green, blue] = warmthGains(warmth)
  return `${red} 0 0 0 0 0 ${green} 0 0 0 0 0 ${blue} 0 0 0 0 0 1 0`
}
