import { clamp01 } from '../../../../common/arithmetic'
import { TEAR } from '../../../../common/titles/tornTitle'
import type { TitleConfig } from '../work/titleTemplates'

/** What a preview shows at one moment. */
export interface PreviewTimelineFrame {
  /** How much of the torn title's box is gone; null where there is none. */
  boxProgress: number | null
  sloganOpacity: number
  /** Of all the rest. */
  overlayOpacity: number
}

const FADE_IN_MS = 300
const FADE_OUT_MS = 500
const PAUSE_MS = 1500
/** Nobody wants to wait longer for what happens next. */
const LONGEST_WAIT_MS = 1000
const LONGEST_BOX_MS = 1800
const SLOGAN_MS = 2000

/**
 * The title as it comes and goes in the video, but without the long waits, again and again. It begins when
 * the title is there.
 */
export function previewTimelineAt(timeMs: number, config: TitleConfig): PreviewTimelineFrame {
  if ('layers' in config) return { boxProgress: null, sloganOpacity: 0, overlayOpacity: 1 }
  const startMs = Math.min(config.startSec * 1000, LONGEST_WAIT_MS)
  const fadeInMs = config.startSec > 0 ? FADE_IN_MS : 0
  const isTorn = 'boxDurationSec' in config
  const boxMs = isTorn ? Math.min(config.boxDurationSec * 1000, LONGEST_BOX_MS) : 0
  const tornMs = boxMs + TEAR.secs * 1000
  const sloganMs = TEAR.sloganSecs * 1000
  const holdMs = isTorn ? tornMs + sloganMs + SLOGAN_MS : config.holdSec * 1000

  const cycleMs = startMs + holdMs + FADE_OUT_MS + PAUSE_MS
  const sinceStart = ((timeMs + startMs + fadeInMs) % cycleMs) - startMs
  const fadedIn = fadeInMs > 0 ? clamp01(sinceStart / fadeInMs) : Number(sinceStart >= 0)
  const left = 1 - clamp01((sinceStart - holdMs) / FADE_OUT_MS)
  const hasBox = isTorn && sinceStart >= 0 && sinceStart < tornMs
  return {
    boxProgress: hasBox ? clamp01((sinceStart - boxMs) / (tornMs - boxMs)) : null,
    sloganOpacity: isTorn ? Math.min(clamp01((sinceStart - tornMs) / sloganMs), left) : 0,
    overlayOpacity: Math.min(fadedIn, left),
  }
}
