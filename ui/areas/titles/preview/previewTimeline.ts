import { clamp01 } from '../../../../common/arithmetic'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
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

const TEAR_MS = TEAR.secs * 1000
const SLOGAN_IN_MS = TEAR.sloganSecs * 1000

/** What is there of a torn title so long after its start. */
const tornPartsAt = (sinceMs: number, boxMs: number) => ({
  boxProgress: sinceMs < boxMs + TEAR_MS ? clamp01((sinceMs - boxMs) / TEAR_MS) : null,
  sloganOpacity: clamp01((sinceMs - boxMs - TEAR_MS) / SLOGAN_IN_MS),
})

/** The title as it is at one second of the video, but whole while it comes and goes. */
export const titleAt = (sec: number, config: TitleConfig): PreviewTimelineFrame => ({
  ...('boxDurationSec' in config
    ? tornPartsAt((sec - config.startSec) * 1000, config.boxDurationSec * 1000)
    : { boxProgress: null, sloganOpacity: 0 }),
  overlayOpacity: 1,
})

/** The second of the video at which layers are shown: they come and go as there, again and again. */
export const previewSecAt = (timeMs: number, { startSec, holdSec }: FreeformConfig) =>
  startSec + (timeMs % (holdSec * 1000 + PAUSE_MS)) / 1000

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
  const holdMs = isTorn ? boxMs + TEAR_MS + SLOGAN_IN_MS + SLOGAN_MS : config.holdSec * 1000

  const cycleMs = startMs + holdMs + FADE_OUT_MS + PAUSE_MS
  const sinceStart = ((timeMs + startMs + fadeInMs) % cycleMs) - startMs
  const fadedIn = fadeInMs > 0 ? clamp01(sinceStart / fadeInMs) : Number(sinceStart >= 0)
  const left = 1 - clamp01((sinceStart - holdMs) / FADE_OUT_MS)
  const { boxProgress, sloganOpacity } = tornPartsAt(sinceStart, boxMs)
  return {
    boxProgress: isTorn && sinceStart >= 0 ? boxProgress : null,
    sloganOpacity: isTorn ? Math.min(sloganOpacity, left) : 0,
    overlayOpacity: Math.min(fadedIn, left),
  }
}
