/*
 * Turns whatever was stored for a gradient title into complete settings. The given object is
 * spread first, so keys unknown here survive, and the known fields then overwrite it with their
 * corrected values or defaults.
 */
import {
  clampHoldSec,
  clampNumber,
  clampStartSec,
  isObject,
  textOr,
} from '../../../../../common/configValues'

export interface GradientConfig {
  text: string
  showAccentBar: boolean
  colors: typeof GRADIENT_COLORS
  /** Of the colour block, as a fraction of the frame's height. */
  gradientHeightRatio: number
  /** The address of the user's own picture; empty for none. */
  figure: string
  startSec: number
  holdSec: number
}

export const GRADIENT_COLORS = {
  text: '#FFFFFF',
  accentBar: '#FFFFFF',
  gradientTop: '#3DA9E0',
  gradientBottom: '#E53935',
}

/**
 * Colours merge key by key: { colors: { text: '#000000' } } changes the text and keeps the other
 * three. A value that isObject turns down counts as {}.
 */
export function mergeGradientConfig(value: unknown): GradientConfig {
  const given = isObject(value) ? value : {}
  const { showAccentBar, colors } = given
  return {
    ...given,
    text: textOr(given.text, 'TIÊU ĐỀ MẪU\nDÒNG MÔ TẢ\nNHẤN ĐỂ CHỈNH NỘI DUNG'),
    showAccentBar: typeof showAccentBar === 'boolean' ? showAccentBar : true,
    colors: { ...GRADIENT_COLORS, ...(isObject(colors) ? colors : {}) },
    gradientHeightRatio: clampNumber(given.gradientHeightRatio, 0.3, 0.5, 0.3),
    figure: textOr(given.figure, ''),
    startSec: clampStartSec(given.startSec),
    holdSec: clampHoldSec(given.holdSec),
  }
}
