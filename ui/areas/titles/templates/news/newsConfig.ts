/*
 * Completes the stored settings of a news title; unknown keys stay, known ones are corrected or
 * filled from defaults.
 */
import { clampHoldSec, clampStartSec, isObject, textOr } from '../../../../../common/configValues'
import { positionOr, type TitlePosition } from '../titlePosition'

export interface NewsConfig {
  tag: string
  headline: string
  position: TitlePosition
  colors: typeof NEWS_COLORS
  startSec: number
  holdSec: number
}

export const NEWS_COLORS = {
  tagText: '#FFFFFF',
  tagBg: '#DC2626',
  headlineText: '#FFFFFF',
  headlineBg: '#0F172A',
}

/**
 * A position other than the three in TITLE_POSITIONS becomes 'top'. Colours merge singly, so a
 * stored object with only tagBg keeps the other three defaults.
 */
export function mergeNewsConfig(value: unknown): NewsConfig {
  const given = isObject(value) ? value : {}
  return {
    ...given,
    tag: textOr(given.tag, 'TIN NÓNG'),
    headline: textOr(given.headline, 'TIÊU ĐỀ TIN TỨC GÂY SỐC\nCẬP NHẬT MỚI NHẤT'),
    position: positionOr(given.position, 'top'),
    colors: { ...NEWS_COLORS, ...(isObject(given.colors) ? given.colors : {}) },
    startSec: clampStartSec(given.startSec),
    holdSec: clampHoldSec(given.holdSec),
  }
}
