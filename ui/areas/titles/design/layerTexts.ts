import {
  type FreeformConfig,
  type FreeformLayer,
  parseLayerTexts,
} from '../../../../common/titles/freeformConfig'
import { createTextLayer } from './newLayers'
import { FINISHED_LAYERS } from './presets'

// What is typed for a video is one JSON text, by the ids of the layers, and outlives the design.

const toJson = (texts: Map<string, string>) =>
  texts.size === 0 ? '' : JSON.stringify(Object.fromEntries(texts))

export const setLayerText = (texts: string, id: string, text: string) =>
  toJson(parseLayerTexts(texts).set(id, text))

/** Has the layers themselves say this; where it is null, a layer stays as it is. */
const withTexts = (config: FreeformConfig, textOf: (layer: FreeformLayer) => string | null) => ({
  ...config,
  texts: '',
  layers: config.layers.map((layer) => {
    const text = layer.kind === 'text' ? textOf(layer) : null
    return text === null ? layer : { ...layer, text, written: text.trim() !== '' }
  }),
})

/** Makes the texts of a video those of the design. Where there is none, the sample stays. */
export const bakeFreeformTexts = (config: FreeformConfig): FreeformConfig =>
  withTexts(config, (layer) => {
    const text = ownTextOf(config, layer)
    const isCleared = layer.role === 'label' && editedTextOf(config, layer).trim() === ''
    return text.trim() === '' && isSample(layer) && !isCleared ? null : text
  })

const isSample = ({ text, written }: FreeformLayer) =>
  !written && PRESET_SAMPLE_TEXTS.has(text.trim())

/** What designs say before the user has written anything. */
export const PRESET_SAMPLE_TEXTS: ReadonlySet<string> = new Set(
  FINISHED_LAYERS.concat(createTextLayer())
    .filter(({ kind }) => kind === 'text')
    .map(({ text }) => text.trim()),
)

/** What the user has a layer say, in this video or in all; the other text where it only has a sample. */
export const ownTextOf = (config: FreeformConfig, layer: FreeformLayer, other = '') =>
  parseLayerTexts(config.texts).get(layer.id) ?? (isSample(layer) ? other : layer.text)

/** The same as the user edits it: with the label, so that they can change or clear it. */
export const editedTextOf = (config: FreeformConfig, layer: FreeformLayer) =>
  ownTextOf(config, layer, layer.role === 'label' ? layer.text : '')

const isPlace = ({ kind, role }: FreeformLayer) => kind === 'text' && role !== 'detail'

/** Whether the video has a text of the user's. */
export const hasCustomText = (config: FreeformConfig) =>
  config.layers.some((layer) => isPlace(layer) && ownTextOf(config, layer).trim() !== '')

/** The design as it goes into the video, without samples. */
export function withoutSamples(config: FreeformConfig): FreeformConfig {
  const hasLabel = hasCustomText(config)
  return withTexts(config, (layer) =>
    ownTextOf(config, layer, hasLabel && layer.role === 'label' ? layer.text : ''),
  )
}

const FAINT = 0.45

/** The design as it is edited: samples show where the user can write, but faintly. */
export function withFaintSamples(config: FreeformConfig): FreeformConfig {
  const own = withoutSamples(config)
  return {
    ...own,
    layers: own.layers.map((layer, index) =>
      layer.kind === 'text' && layer.text.trim() === ''
        ? { ...layer, text: config.layers[index]?.text ?? '', opacity: layer.opacity * FAINT }
        : layer,
    ),
  }
}

/** Marks the texts of an earlier design that the present one has no place for. */
const STASHED = 'stashed:'

const bySize = ({ layers }: FreeformConfig) =>
  layers.filter(isPlace).sort((one, other) => other.fontSize - one.fontSize)

/** The texts of a design, in the order in which the user writes them. */
export function textLayers({ layers }: FreeformConfig) {
  const texts = layers.filter(({ kind }) => kind === 'text')
  const isTitle = ({ role }: FreeformLayer) => role === 'title'
  return [...texts.filter(isTitle), ...texts.filter((layer) => !isTitle(layer))]
}

/**
 * What a video says with another design. Layers that both designs have keep their texts; of the others,
 * the largest text goes to the largest free layer, the next to the next. What finds no place waits for
 * a design that has one.
 */
export function carryTexts(texts: string, from: FreeformConfig, to: FreeformConfig): string {
  const given = parseLayerTexts(texts)
  const left = new Map<string, string>()
  for (const { id } of [...bySize(from), ...from.layers]) {
    const text = given.get(id)
    if (text !== undefined) left.set(id, text)
  }
  for (const [key, text] of given) {
    if (key.startsWith(STASHED)) left.set(key.slice(STASHED.length), text)
  }

  // Details that wait for their design to come back are known by their ids alone.
  const details = [...from.layers, ...FINISHED_LAYERS].filter(({ role }) => role === 'detail')
  const isDetail = (id: string) => details.some((layer) => layer.id === id)

  const carried = new Map<string, string>()
  const move = (id: string, target: string) => {
    carried.set(target, left.get(id) ?? '')
    left.delete(id)
  }
  for (const layer of to.layers) {
    const { id } = layer
    // What was left empty in one design hides no text of another.
    if (left.get(id)?.trim() === '' && !isSample(layer)) left.delete(id)
    if (left.has(id)) move(id, id)
  }
  for (const { id } of bySize(to)) {
    if (carried.get(id)?.trim()) continue
    const next = [...left].find(([from, text]) => text.trim() && !isDetail(from))
    if (next) move(next[0], id)
  }
  for (const [id] of left) move(id, STASHED + id)
  return toJson(carried)
}
