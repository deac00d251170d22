import { TEMPLATE_IDS, type TemplateId } from '../../../../common/titles'
import { withSavedLook } from '../clips/clipBatch'
import { DEFAULT_CAPTION_LOOK } from '../clips/textLook'
import { TITLE_PRESETS } from '../design/presets'
import { withoutTitles } from './fixedTexts'
import { type TitleBatch, withTemplate } from './titleBatch'
import {
  isFreeform,
  mergeDesign,
  picturesOf,
  type Title,
  type TitleConfig,
  withPictures,
} from './titleTemplates'
import type { SavedTitle, TitleDesigns } from './titleVideo'

// The picker offers each design on a tile. That of a template has its id, a finished design its own, and one that
// the user has saved that of the service.

/** As the tile has offered it. */
function originalOf(
  { saved }: Pick<TitleDesigns, 'saved'>,
  tile: string,
): Omit<SavedTitle, 'name'> {
  const templateId = TEMPLATE_IDS.find((id) => id === tile) ?? 'freeform'
  const preset = TITLE_PRESETS.find(({ id }) => id === tile)
  const config = preset?.config ?? mergeDesign(templateId, null)
  return saved[tile] ?? { templateId, config, captionLook: DEFAULT_CAPTION_LOOK }
}

/** The design of a tile as the user has left it. */
export function designOf(all: TitleDesigns, tile: string): TitleConfig {
  const templateId = TEMPLATE_IDS.find((id) => all.tiles[id] === tile)
  return templateId ? all.designs[templateId] : (all.changed[tile] ?? originalOf(all, tile)).config
}

/** What is written belongs to the videos, and moves along with them. */
const withoutWords = ({ templateId, config }: Title): TitleConfig =>
  isFreeform(config) ? { ...config, texts: '' } : withoutTitles(templateId, config)

/** Pictures are long, and mostly the same text in memory: so they are quickly compared by themselves. */
function partsOf(title: Title) {
  const { templateId } = title
  const config = mergeDesign(templateId, withoutWords(title))
  return [JSON.stringify(withPictures(templateId, config, [])), ...picturesOf(templateId, config)]
}

/** Whether the user has changed the design of a template, whatever its titles say. */
export function isChanged(all: Omit<TitleDesigns, 'changed'>, templateId: TemplateId): boolean {
  const parts = partsOf(originalOf(all, all.tiles[templateId]))
  const own = partsOf({ templateId, config: all.designs[templateId] })
  return own.some((part, index) => part !== parts[index])
}

/** Chooses the design of a tile as the user has left it, or else as it is offered. A saved one may just be `loaded`. */
export function withTile(present: TitleBatch, tile: string, loaded?: SavedTitle): TitleBatch {
  const batch = loaded ? { ...present, saved: { ...present.saved, [tile]: loaded } } : present
  const { [tile]: own, ...changed } = batch.changed
  const original = originalOf(batch, tile)
  const { templateId, config } = own ?? original
  const left = batch.tiles[templateId]
  if (left === tile) return withTemplate(batch, templateId)
  const saved = { ...batch.saved }
  if (isChanged(batch, templateId)) {
    const title = { templateId, config: batch.designs[templateId] }
    changed[left] = { templateId, config: withoutWords(title) }
  } else {
    // The service has it. Whoever looks at many would have each of them saved with every change.
    delete saved[left]
  }
  const tiles = { ...batch.tiles, [templateId]: tile }
  const next = { ...withTemplate(batch, templateId, config), tiles, changed, saved }
  return own ? next : withSavedLook(next, original.captionLook)
}

/** Takes back what the user has made of the present design. */
export function withOriginal(batch: TitleBatch): TitleBatch {
  const { templateId, config, captionLook } = originalOf(batch, batch.tiles[batch.templateId])
  return withSavedLook(withTemplate(batch, templateId, config), captionLook)
}
