/*
 * Completes the stored settings of an intro title, keeping unknown keys and overwriting the known
 * ones. The look's defaults stand in INTRO_LOOK, which also gives the colours their type.
 */
import {
  clampHoldSec,
  clampNumber,
  clampStartSec,
  isObject,
  textOr,
} from '../../../../../common/configValues'

export interface IntroConfig {
  title: string
  subtitle: string
  showDivider: boolean
  /** Of the veil over the whole video. */
  scrimOpacity: number
  colors: typeof INTRO_LOOK.colors
  startSec: number
  holdSec: number
}

export const INTRO_LOOK = {
  scrimOpacity: 0.82,
  colors: { title: '#FFFFFF', subtitle: '#E5E7EB', scrim: '#09090B' },
}

/**
 * The veil's opacity is held to 0.3 at least, and colours merge one by one, so { scrim: '#000000'
 * } leaves the title's and subtitle's as they were.
 */
export function mergeIntroConfig(value: unknown): IntroConfig {
  const given = isObject(value) ? value : {}
  const { showDivider, colors } = given
  return {
    ...given,
    title: textOr(given.title, 'BÍ MẬT\nĐƯỢC BẬT MÍ'),
    subtitle: textOr(given.subtitle, 'XEM ĐẾN CUỐI ĐỪNG BỎ LỠ'),
    showDivider: typeof showDivider === 'boolean' ? showDivider : true,
    scrimOpacity: clampNumber(given.scrimOpacity, 0.3, 1, INTRO_LOOK.scrimOpacity),
    colors: { ...INTRO_LOOK.colors, ...(isObject(colors) ? colors : {}) },
    startSec: clampStartSec(given.startSec),
    holdSec: clampHoldSec(given.holdSec, 2),
  }
}
