import { clampNumber, clampStartSec, isObject, textOr } from '../../../../../common/configValues'
import { TORN_BOX_SEC, tornHoldMinSec } from '../../../../../common/tornTitle'

export interface TornConfig {
  title: string
  description: string
  bannerLine1: string
  bannerLine2: string
  startSec: number
  boxDurationSec: number
  holdSec: number
  colors: TornColors
  /** The address of the user's own figure; empty for ours. */
  bandFigure: string
}

interface TornColors {
  title: string
  description: string
  bannerText: string
  boxFill: string
  bandFill: string
}

const DEFAULT_TORN_CONFIG: TornConfig = {
  title: 'TIÊU ĐỀ MẪU',
  description: 'Nội dung mô tả - bạn có thể xuống dòng và thay bằng văn bản của riêng mình.',
  bannerLine1: 'DÒNG BĂNG TRÊN',
  bannerLine2: 'DÒNG BĂNG DƯỚI',
  startSec: 0,
  boxDurationSec: TORN_BOX_SEC,
  holdSec: 10,
  colors: {
    title: '#FF2E88',
    description: '#FFFFFF',
    bannerText: '#FFFFFF',
    boxFill: '#0E0E0E',
    bandFill: '#E84382',
  },
  bandFigure: '',
}

export function mergeTornConfig(value: unknown): TornConfig {
  const given = isObject(value) ? value : {}
  const defaults = DEFAULT_TORN_CONFIG
  const boxDurationSec =
    clampNumber(given.boxDurationSec, 0, Infinity, 0) || defaults.boxDurationSec
  const holdSec = clampNumber(given.holdSec, 0, 60, defaults.holdSec)
  return {
    ...given,
    title: textOr(given.title, defaults.title),
    description: textOr(given.description, defaults.description),
    bannerLine1: textOr(given.bannerLine1, defaults.bannerLine1),
    bannerLine2: textOr(given.bannerLine2, defaults.bannerLine2),
    startSec: clampStartSec(given.startSec),
    boxDurationSec,
    holdSec: Math.max(tornHoldMinSec(boxDurationSec), holdSec),
    colors: { ...defaults.colors, ...(isObject(given.colors) ? given.colors : {}) },
    bandFigure: textOr(given.bandFigure, ''),
  }
}
