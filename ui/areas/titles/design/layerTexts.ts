import {
  type FreeformConfig,
  type FreeformLayer,
  parseLayerTexts,
} from '../../../../common/titles/freeformConfig'
import { createTextLayer } from './newLayers'
import { FINISHED_LAYERS } from './presets'

// What is typed for a video is one JSON text, by the ids of the layers, and outlives the design.

export function toTexts(entries: Iterable<[string, string]>): string {
  const texts = Object.fromEntries(entries)
  return Object.keys(texts).length === 0 ? '' : JSON.stringify(texts)
}

export const setLayerText = (texts: string, id: string, text: string) =>
  toTexts(parseLayerTexts(texts).set(id, text))

/** Has the layers themselves say this. */
const withTexts = (config: FreeformConfig, textOf: (layer: FreeformLayer) => string) => ({
  ...config,
  texts: '',
  layers: config.layers.map((layer) =>
    layer.kind === 'text' ? { ...layer, text: textOf(layer) } : layer,
  ),
})

/**
 * The design to keep, with what a video says. What it says in the places of a finished design is a sample for
 * other videos; a text that the user has added, such as the name of their shop, is that of all.
 */
export const bakeFreeformTexts = (config: FreeformConfig): FreeformConfig =>
  withTexts(config, (layer) => {
    const text = editedTextOf(config, layer)
    return text.trim() === '' && layer.role !== 'label' ? layer.text : text
  })

const FINISHED_TEXTS = FINISHED_LAYERS.filter(({ kind }) => kind === 'text')

/** What designs say before the user has written anything. */
export const PRESET_SAMPLE_TEXTS: ReadonlySet<string> = new Set(
  FINISHED_TEXTS.concat(createTextLayer()).map(({ text }) => text.trim()),
)

/** Whether the layer's own text only shows where each video says something of its own. */
const isSample = ({ id, text }: FreeformLayer) =>
  FINISHED_TEXTS.some((layer) => layer.id === id) || PRESET_SAMPLE_TEXTS.has(text.trim())

/** A label that no video has written goes along with what the videos say. */
const labelOf = ({ role, text }: FreeformLayer) =>
  role === 'label' && PRESET_SAMPLE_TEXTS.has(text.trim()) ? text : ''

/** What a layer says in this video; the other text where it only has a sample. */
export const ownTextOf = (config: FreeformConfig, layer: FreeformLayer, other = '') =>
  parseLayerTexts(config.texts).get(layer.id) ?? (isSample(layer) ? other : layer.text)

/** The same as the user edits it: with the label, so that they can change or clear it. */
export const editedTextOf = (config: FreeformConfig, layer: FreeformLayer) =>
  ownTextOf(config, layer, labelOf(layer))

/** Whether the video has a title, or any other text, of its own. */
export function hasCustomText({ texts, layers }: FreeformConfig) {
  const typed = parseLayerTexts(texts)
  return layers.some((layer) => isPlace(layer) && typed.get(layer.id)?.trim())
}

const isPlace = ({ kind, role }: FreeformLayer) => kind === 'text' && role !== 'detail'

/** Where each video is to say something of its own. */
const isOpenPlace = (layer: FreeformLayer) => isPlace(layer) && isSample(layer)

export const hasOpenPlace = ({ layers }: FreeformConfig) => layers.some(isOpenPlace)

/** The design as it goes into the video, without samples. */
export function withoutSamples(config: FreeformConfig): FreeformConfig {
  const hasLabel = hasCustomText(config)
  return withTexts(config, (layer) => ownTextOf(config, layer, hasLabel ? labelOf(layer) : ''))
}

/** How a sample is drawn. */
export const FAINT = 0.45

/**
 * The same with samples where the user can write, but faintly: in all layers, or in those with these ids. `sampleText`
 * says them in the language of the page.
 */
export function withFaintSamples(
  config: FreeformConfig,
  ids?: string[],
  sampleText = (text: string) => text,
): FreeformConfig {
  const own = withoutSamples(config)
  return {
    ...own,
    layers: own.layers.map((layer, index) =>
      layer.kind === 'text' && layer.text.trim() === '' && (!ids || ids.includes(layer.id))
        ? {
            ...layer,
            text: sampleText(config.layers[index]?.text ?? ''),
            opacity: layer.opacity * FAINT,
          }
        : layer,
    ),
  }
}

/** Marks the texts of an earlier design that the present one has no place for. */
const STASHED = 'stashed:'

export const isWaiting = (id: string) => id.startsWith(STASHED)

type Layers = Pick<FreeformConfig, 'layers'>

/** Where titles stand: first the places of the design, the largest before the others. */
const titlesOf = ({ layers }: Layers) =>
  layers
    .filter(isPlace)
    .sort(
      (one, other) =>
        Number(isSample(other)) - Number(isSample(one)) || other.fontSize - one.fontSize,
    )

/** The texts of a design, in the order in which the user writes them. */
export function textLayers({ layers }: Layers) {
  const texts = layers.filter(({ kind }) => kind === 'text')
  const isTitle = ({ role }: FreeformLayer) => role === 'title'
  return [...texts.filter(isTitle), ...texts.filter((layer) => !isTitle(layer))]
}

/**
 * What a video says with another design. Layers that both designs have keep their texts; of the others,
 * the largest text goes to the largest free layer, the next to the next. What finds no place waits for
 * a design that has one.
 */
export function carryTexts(texts: string, from: Layers, to: Layers): string {
  const given = parseLayerTexts(texts)
  const left = new Map<string, string>()
  for (const { id } of [...titlesOf(from), ...from.layers]) {
    const text = given.get(id)
    if (text !== undefined) left.set(id, text)
  }
  for (const [key, text] of given) {
    if (!isWaiting(key)) continue
    let id = key.slice(STASHED.length)
    while (left.get(id)?.trim()) id = STASHED + id // the present design says something there
    left.set(id, text)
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
  for (const { id } of titlesOf(to).filter(isSample)) {
    if (carried.get(id)?.trim()) continue
    const next = [...left].find(([from, text]) => text.trim() && !isDetail(from))
    if (next) move(next[0], id)
  }
  for (const [id] of left) move(id, STASHED + id)

  // In the order in which the user writes them: after a look at another design, a video is as it was exported.
  const placed = textLayers(to).flatMap(({ id }): [string, string][] => {
    const text = carried.get(id)
    return text === undefined ? [] : [[id, text]]
  })
  return toTexts([...placed, ...carried])
}
