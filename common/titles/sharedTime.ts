import { clampHoldSec } from '../configValues'
import type { FreeformConfig, FreeformLayer } from './freeformConfig'
import { TEAR } from './tornTitle'

// A design has one time for all videos. In one that is over before, texts that follow each other share what
// there is, so that all of them are seen.

/** The layers that a design came with. What the user has added is seen at the same seconds in every video. */
export interface GivenPart {
  /** When they begin, in seconds of the title. */
  start: number
  holdSec: number
  has(layer: FreeformLayer): boolean
}

/** The design as it is timed in a video of this length. */
export function shareTime(
  config: FreeformConfig,
  { start, holdSec, has }: GivenPart,
  videoSecs: number,
): FreeformConfig {
  const share = shareOf({ startSec: config.startSec + start, holdSec }, videoSecs)
  if (share >= 1) return config
  const layers = config.layers.map((layer) => {
    if (!has(layer)) return layer
    const from = layer.start - start
    const duration = Math.min(layer.duration, holdSec - from) * share
    return { ...layer, start: start + from * share, duration }
  })
  const addedEnds = layers.map((layer) => (has(layer) ? 0 : layer.start + layer.duration))
  const end = Math.max(start + holdSec * share, Math.min(config.holdSec, Math.max(...addedEnds)))
  return { ...config, holdSec: clampHoldSec(end), layers }
}

const shareOf = ({ startSec, holdSec }: { startSec: number; holdSec: number }, videoSecs: number) =>
  Math.max(0, videoSecs - startSec) / holdSec

/** Of a torn title, the slogan shows when its box is gone. */
const SLOGAN_SECS = TEAR.secs + 2 * TEAR.sloganSecs
const SHORTEST_BOX_SECS = 0.1

interface TornTimes {
  startSec: number
  boxDurationSec: number
  holdSec: number
}

/** The same for a torn title, whose box is torn away as quickly in every video. */
export function shareTornTime<Config extends TornTimes>(config: Config, videoSecs: number): Config {
  const share = shareOf(config, videoSecs)
  if (share >= 1) return config
  const secs = config.holdSec * share
  const boxSecs = Math.min(config.boxDurationSec * share, secs - SLOGAN_SECS)
  return { ...config, boxDurationSec: Math.max(SHORTEST_BOX_SECS, boxSecs) }
}
