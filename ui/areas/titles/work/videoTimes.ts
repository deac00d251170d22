import {
  type FreeformConfig,
  type FreeformLayer,
  layerTiming,
} from '../../../../common/titles/freeformConfig'
import { shareTime, shareTornTime } from '../../../../common/titles/sharedTime'
import { TEAR } from '../../../../common/titles/tornTitle'
import { isClipVisible } from '../clips/textClip'
import { withoutSamples } from '../design/layerTexts'
import { createTextLayer } from '../design/newLayers'
import { FINISHED_LAYERS, presetOf } from '../design/presets'
import { mergeTornConfig, type TornConfig } from '../templates/torn/tornConfig'
import { isFreeform, type TitleConfig } from './titleTemplates'
import type { TitleVideo } from './titleVideo'

/** A title as it is timed in a video of this length, with what that says. Once the user has set a time, all of them hold. */
export function timedFor<Config extends TitleConfig>(config: Config, secs: number | null): Config
export function timedFor(config: TitleConfig, secs: number | null): TitleConfig {
  if (!secs) return config
  if (isFreeform(config)) {
    return hasGivenTimes(config) && saysMoreLater(config) ? shareTime(config, secs) : config
  }
  const isShared = isTorn(config) && hasTornTimes(config) && sloganOf(config).length > 0
  return isShared ? shareTornTime(config, secs) : config
}

/** A title makes way for what this video says after it, and not for an empty place. */
function saysMoreLater(config: FreeformConfig): boolean {
  const texts = withoutSamples(config).layers.filter(({ kind }) => kind === 'text')
  const firstEnd = Math.min(...texts.map(({ start, duration }) => start + duration))
  return texts.some(({ start, text }) => start >= firstEnd && text.trim() !== '')
}

const isTorn = (config: TitleConfig): config is TornConfig => 'boxDurationSec' in config

const sloganOf = ({ bannerLine1, bannerLine2 }: TornConfig) =>
  [bannerLine1, bannerLine2].filter((line) => line.trim() !== '')

const USUAL_TORN = mergeTornConfig(null)
const hasTornTimes = ({ boxDurationSec, holdSec }: TornConfig) =>
  boxDurationSec === USUAL_TORN.boxDurationSec && holdSec === USUAL_TORN.holdSec

/** When these layers began in earlier versions. */
const EARLIER_STARTS = new Map([
  ['torn-title', 0.4],
  ['torn-desc', 0.5],
])

const NEW_LAYER = createTextLayer()

function hasGivenTimes(config: FreeformConfig): boolean {
  const { holdSec } = config
  if (holdSec !== presetOf(config)?.config.holdSec) return false
  const endOf = ({ start, duration }: FreeformLayer) => Math.min(holdSec, start + duration)
  return config.layers.every((layer) => {
    if (layer.goesWith.length > 0) return true
    const given = FINISHED_LAYERS.find(({ id }) => id === layer.id) ?? NEW_LAYER
    const starts = [given.start, EARLIER_STARTS.get(layer.id)]
    return starts.includes(layer.start) && endOf(layer) === endOf(given)
  })
}

/** A design that was changed as it is `seen` in one video. Unless a time was changed, it keeps its own. */
export function withOwnTimes(
  own: FreeformConfig,
  seen: FreeformConfig,
  changed: FreeformConfig,
): FreeformConfig {
  const timesIn = ({ layers }: FreeformConfig, { id }: FreeformLayer) => {
    const layer = layers.find((one) => one.id === id)
    return layer && { start: layer.start, duration: layer.duration }
  }
  const isSame = (layer: FreeformLayer) => {
    const { start, duration } = timesIn(seen, layer) ?? layer
    return layer.start === start && layer.duration === duration
  }
  if (changed.holdSec !== seen.holdSec || !changed.layers.every(isSame)) return changed
  const layers = changed.layers.map((layer) => ({ ...layer, ...timesIn(own, layer) }))
  return { ...changed, holdSec: own.holdSec, layers }
}

/** What is seen for less time, nobody notices. */
const NOTICED_SECS = 0.1

/** What a video is to say, but doesn't, for it or its title is over before. The title is timed for it. */
export function lateTexts(config: TitleConfig, { durationSec, texts }: TitleVideo): string[] {
  if (!durationSec) return []
  const isUnseen = (from: number, to: number) => Math.min(to, durationSec) - from < NOTICED_SECS
  const late = texts.filter((clip) => isClipVisible(clip) && durationSec <= clip.startSec)
  return [...lateInTitle(config, isUnseen), ...late.map(({ text }) => text)]
}

function lateInTitle(config: TitleConfig, isUnseen: (from: number, to: number) => boolean) {
  if (isFreeform(config)) {
    const own = withoutSamples(config)
    return own.layers.flatMap((layer) => {
      const { from, to } = layerTiming(own, layer)
      return layer.kind === 'text' && layer.text.trim() && isUnseen(from, to) ? layer.text : []
    })
  }
  if (!isTorn(config)) return []
  const { startSec, boxDurationSec, holdSec } = config
  const from = startSec + boxDurationSec + TEAR.secs
  return isUnseen(from, startSec + holdSec) ? sloganOf(config) : []
}
