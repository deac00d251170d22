import { createContext } from 'react'
import { clampHoldSec, clampStartSec, isObject } from '../../../../common/configValues'
import { formatNumber } from '../../../kit/format'

/** What the shortest video allows. */
export interface TemplateTimeLimit {
  shortestSec: number
  shortestName: string
  /** The latest second at which a title may start. */
  startMaxSec: number
}

/** The same in the words of the texts about it. */
export const timeLimitValues = (limit: TemplateTimeLimit) => ({
  name: limit.shortestName,
  duration: formatNumber(limit.shortestSec),
  startMax: formatNumber(limit.startMaxSec),
})

/** Tells the fields for times; null where there is no limit. */
export const TimeLimitContext = createContext<TemplateTimeLimit | null>(null)

/** The shortest time that a title can stay. */
export const HOLD_MIN_SEC = 0.5

const toHalves = (sec: number) => Math.floor(sec * 2) / 2

interface TimedVideo {
  /** Null as long as it is not known; 0 when it can't be. */
  durationSec: number | null
  fileName: string
}

export function computeTimeLimit(videos: TimedVideo[]): TemplateTimeLimit | null {
  const [shortest] = videos
    .map(({ durationSec, fileName }) => ({ secs: durationSec ?? 0, fileName }))
    .filter(({ secs }) => secs > 0)
    .sort((one, other) => one.secs - other.secs)
  return shortest
    ? {
        shortestSec: shortest.secs,
        shortestName: shortest.fileName,
        startMaxSec: Math.max(0, toHalves(shortest.secs - HOLD_MIN_SEC)),
      }
    : null
}

/** Whether a title would start when the shortest video is over. */
export const isStartTooLate = (config: unknown, limit: TemplateTimeLimit | null) =>
  limit !== null && clampStartSec(isObject(config) && config.startSec) > limit.startMaxSec

/** How long a title that starts at this second can stay in all videos. */
export const maxHoldSec = ({ shortestSec }: TemplateTimeLimit, startSec: number) =>
  clampHoldSec(toHalves(shortestSec - startSec))
