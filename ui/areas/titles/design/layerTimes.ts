import { clampHoldSec, clampNumber, clampStartSec } from '../../../../common/configValues'
import {
  type FreeformConfig,
  type FreeformLayer,
  layerTiming,
} from '../../../../common/titles/freeformConfig'

/** That a layer is seen. */
export const SHORTEST_SEC = 0.3
/** That a layer or a title is seen. */
export const LONGEST_SEC = 60

export const toTenths = (sec: number) => Math.round(sec * 10) / 10

/** Both in seconds; a layer's start counts from that of the title. */
export const setLayerTiming = (
  layer: FreeformLayer,
  start: number,
  duration: number,
): FreeformLayer => ({
  ...layer,
  start: toTenths(clampNumber(start, 0, LONGEST_SEC, 0)),
  duration: toTenths(clampNumber(duration, SHORTEST_SEC, LONGEST_SEC, SHORTEST_SEC)),
})

/** Times closer than this are the same to the user. */
const TOLERANCE_SEC = 0.05

export const isSameTime = (sec: number, other: number) => Math.abs(sec - other) < TOLERANCE_SEC

/** Has the layers that lasted to the end of a title last to its new end. */
export function stretchLayersToHold(layers: FreeformLayer[], oldHold: number, newHold: number) {
  const endOf = ({ start, duration }: FreeformLayer) => Math.min(start + duration, oldHold)
  const lastEnd = Math.max(0, ...layers.map(endOf))
  return layers.map((layer) =>
    endOf(layer) < lastEnd - TOLERANCE_SEC || layer.start >= newHold
      ? layer
      : setLayerTiming(layer, layer.start, newHold - layer.start),
  )
}

/** Shows the title as a whole from this second on, for so long. */
export const retimeTitle = (config: FreeformConfig, startSec: number, holdSec: number) => ({
  ...config,
  startSec,
  holdSec,
  layers: stretchLayersToHold(config.layers, config.holdSec, holdSec),
})

/** Some layers are there to the end of a title, however long that is. */
const seenSecs = ({ holdSec }: FreeformConfig, { start, duration }: FreeformLayer) =>
  start < holdSec ? Math.min(duration, holdSec - start) : duration

/** Has a title last longer, while its layers are seen as before. */
export const lengthenTitle = (config: FreeformConfig, holdSec: number): FreeformConfig =>
  holdSec > config.holdSec
    ? {
        ...config,
        holdSec,
        layers: config.layers.map((layer) => ({ ...layer, duration: seenSecs(config, layer) })),
      }
    : config

/** Changes a layer. With another time it is seen to its end, and the title lasts as long if need be. */
export function changeLayer(config: FreeformConfig, id: string, changes: Partial<FreeformLayer>) {
  const isRetimed = changes.start !== undefined || changes.duration !== undefined
  const ends = config.layers.flatMap((layer) => {
    if (layer.id !== id || !isRetimed) return []
    const { start = layer.start, duration = seenSecs(config, layer) } = changes
    return start + duration
  })
  const title = lengthenTitle(config, clampHoldSec(Math.max(config.holdSec, ...ends)))
  const layers = title.layers.map((layer) => (layer.id === id ? { ...layer, ...changes } : layer))
  return { ...title, layers }
}

/**
 * Shows a layer from here to there, in seconds of the video. The others stay where they are in the
 * video, and the title begins with the first of them and ends with the last.
 */
export function retimeFreeformLayers(
  config: FreeformConfig,
  id: string,
  from: number,
  to: number,
): FreeformConfig {
  const timed = config.layers.map((layer) => {
    const times =
      layer.id === id ? { from, to: Math.max(to, from + SHORTEST_SEC) } : layerTiming(config, layer)
    return { layer, ...times, isSeen: times.from < times.to }
  })
  const seen = timed.filter(({ isSeen }) => isSeen)
  if (seen.length === 0) return config
  const startSec = toTenths(clampStartSec(Math.min(...seen.map((times) => times.from))))
  const end = Math.max(...seen.map((times) => times.to))
  if (end - startSec > LONGEST_SEC) return config
  return {
    ...config,
    startSec,
    holdSec: clampHoldSec(toTenths(end - startSec)),
    layers: timed.map(({ layer, from, to }) =>
      layer.id === id
        ? setLayerTiming(layer, from - startSec, to - from)
        : {
            ...layer,
            start: clampNumber(layer.start + (config.startSec - startSec), 0, LONGEST_SEC, 0),
            duration: seenSecs(config, layer),
          },
    ),
  }
}
