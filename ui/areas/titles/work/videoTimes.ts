import {
  type FreeformConfig,
  type FreeformLayer,
  layerTiming,
} from '../../../../common/titles/freeformConfig'
import { type GivenPart, shareTime, shareTornTime } from '../../../../common/titles/sharedTime'
import { TEAR } from '../../../../common/titles/tornTitle'
import { isClipVisible } from '../clips/textClip'
import { withoutSamples } from '../design/layerTexts'
import { isSameTime, lengthenTitle, toTenths } from '../design/layerTimes'
import { FINISHED_LAYERS, presetOf } from '../design/presets'
import { mergeTornConfig, type TornConfig } from '../templates/torn/tornConfig'
import { isFreeform, type TitleConfig } from './titleTemplates'
import type { TitleVideo } from './titleVideo'

/** A title as it is timed in a video of this length, with what that says. Once the user has set a time, all of them hold. */
export function timedFor<Config extends TitleConfig>(config: Config, secs: number | null): Config
export function timedFor(config: TitleConfig, secs: number | null): TitleConfig {
  if (!secs) return config
  if (isFreeform(config)) {
    const given = givenPart(config)
    return given && saysMoreLater(config, given) ? shareTime(config, given, secs) : config
  }
  const isShared = isTorn(config) && hasTornTimes(config) && sloganOf(config).length > 0
  return isShared ? shareTornTime(config, secs) : config
}

/** A title makes way for what this video says after it, and not for an empty place. */
function saysMoreLater(config: FreeformConfig, given: GivenPart): boolean {
  const texts = withoutSamples(config).layers.filter(
    (layer) => layer.kind === 'text' && given.has(layer),
  )
  const firstEnd = Math.min(...texts.map(({ start, duration }) => start + duration))
  return texts.some(
    ({ start, text }) => toTenths(start) >= toTenths(firstEnd) && text.trim() !== '',
  )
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

/** The layer that it was in its finished design; none for one that the user has added. */
const givenLayer = ({ id }: FreeformLayer) => FINISHED_LAYERS.find((layer) => layer.id === id)

/** Those that have times of their own. */
const givenLayers = ({ layers }: FreeformConfig) =>
  layers.filter((layer) => layer.goesWith.length === 0 && givenLayer(layer))

/** What a design came with; null once the user has set a time of that. */
function givenPart(config: FreeformConfig): GivenPart | null {
  const { holdSec } = presetOf(config)?.config ?? {}
  if (!holdSec) return null
  const layers = givenLayers(config).map((layer) => ({ layer, given: givenLayer(layer) ?? layer }))
  const start = Math.min(...layers.map(({ layer, given }) => layer.start - given.start))
  const hasGivenTimes = layers.every(({ layer, given }) => {
    const starts = [given.start, EARLIER_STARTS.get(layer.id) ?? given.start]
    const end = Math.min(config.holdSec, layer.start + layer.duration)
    return (
      starts.some((sec) => isSameTime(start + sec, layer.start)) &&
      isSameTime(start + Math.min(holdSec, given.start + given.duration), end)
    )
  })
  return hasGivenTimes ? { start, holdSec, has: (layer) => Boolean(givenLayer(layer)) } : null
}

/**
 * A design that was changed as it is `seen` in one video. Unless the user has set a time of what it came with, that
 * keeps its own, whatever became of the layers that they have added.
 */
export function withOwnTimes(
  own: FreeformConfig,
  seen: FreeformConfig,
  changed: FreeformConfig,
): FreeformConfig {
  const given = givenPart(own)
  if (!given || seen.layers === own.layers) return changed
  const moves = givenLayers(changed).flatMap((layer) => {
    const before = layerTiming(seen, seen.layers.find(({ id }) => id === layer.id) ?? layer)
    const { from, to } = layerTiming(changed, layer)
    return [from - before.from, to - before.to]
  })
  const [by = 0] = moves // the title may begin at another time as a whole
  if (!moves.every((move) => isSameTime(move, by))) return changed

  const start = toTenths(own.startSec + by - changed.startSec)
  const addedEnds = changed.layers.map((layer) =>
    given.has(layer) ? 0 : layerTiming(changed, layer).to - changed.startSec,
  )
  const holdSec = Math.max(start + given.start + given.holdSec, ...addedEnds)
  const timed = lengthenTitle(own, holdSec)
  const layers = changed.layers.map((layer) => {
    const before = given.has(layer) && timed.layers.find(({ id }) => id === layer.id)
    return before ? { ...layer, start: before.start + start, duration: before.duration } : layer
  })
  return { ...changed, holdSec, layers }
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
