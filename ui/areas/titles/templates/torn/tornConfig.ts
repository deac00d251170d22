/*
 * Completes the stored settings of a torn title. Texts and colours are filled in one by one, while
 * the times go through tornTiming together, because the hold depends on how long the box stays.
 */
import { isObject, textOr } from '../../../../../common/configValues'
import { tornHoldMinSec, tornTiming } from '../../../../../common/titles/tornTitle'

export interface TornConfig {
  title: string
  description: string
  bannerLine1: string
  bannerLine2: string
  startSec: number
  boxDurationSec: number
  holdSec: number
  colors: typeof TORN_COLORS
  /** The address of the user's own figure; empty for ours. */
  bandFigure: string
}

export const TORN_COLORS = {
  title: '#FF2E88',
  description: '#FFFFFF',
  bannerText: '#FFFFFF',
  boxFill: '#0E0E0E',
  bandFill: '#E84382',
}

/**
 * Used only when tornTiming gives no hold.
 */
const USUAL_HOLD_SEC = 10

const DEFAULTS = {
  title: 'TIÊU ĐỀ MẪU',
  description: 'Nội dung mô tả - bạn có thể xuống dòng và thay bằng văn bản của riêng mình.',
  bannerLine1: 'DÒNG BĂNG TRÊN',
  bannerLine2: 'DÒNG BĂNG DƯỚI',
}

export function mergeTornConfig(value: unknown): TornConfig {
  const given = isObject(value) ? value : {}
  // Spread after `given`, so the corrected times win over the stored ones. A missing hold is then
  // the longer of the usual and the least one: 10 for a box of 5 seconds, 21.5 for one of 20.
  const timing = tornTiming(given)
  return {
    ...given,
    title: textOr(given.title, DEFAULTS.title),
    description: textOr(given.description, DEFAULTS.description),
    bannerLine1: textOr(given.bannerLine1, DEFAULTS.bannerLine1),
    bannerLine2: textOr(given.bannerLine2, DEFAULTS.bannerLine2),
    ...timing,
    holdSec: timing.holdSec ?? Math.max(USUAL_HOLD_SEC, tornHoldMinSec(timing.boxDurationSec)),
    colors: { ...TORN_COLORS, ...(isObject(given.colors) ? given.colors : {}) },
    bandFigure: textOr(given.bandFigure, ''),
  }
}
