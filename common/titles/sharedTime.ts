import { clampHoldSec } from '../configValues'
import type { FreeformConfig } from './freeformConfig'
import { TEAR } from './tornTitle'

// A design has one time for all videos. In one that is over before, texts that follow each other share what
// there is, so that all of them are seen.

/** The design as it is timed in a video of this length. */
export function shareTime(config: FreeformConfig, videoSecs: number): FreeformConfig {
  const share = shareOf(config, videoSecs)
  if (share >= 1) return config
  return {
    ...config,
    holdSec: clampHoldSec(config.holdSec * share),
    layers: config.layers.map((layer) => ({
      ...layer,
      start: layer.start * share,
      duration: layer.duration * share,
    })),
  }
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
