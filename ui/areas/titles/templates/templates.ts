import { type DrawnTemplateId, isToCome, knownTemplate } from '../../../../common/titles'
import { freeformTemplate } from './freeform/freeformTemplate'
import type { OverlayTemplate } from './overlayTemplate'
import { tornTemplate } from './torn/tornTemplate'

// biome-ignore lint/suspicious/noExplicitAny: each template has settings of its own
type AnyTemplate = OverlayTemplate<any>

const TEMPLATES: Record<DrawnTemplateId, AnyTemplate> = {
  'tiktok-torn': tornTemplate,
  freeform: freeformTemplate,
}

/** Stands for the templates that are still to come. */
const EMPTY: AnyTemplate = { mergeConfig: () => null, Art: () => null }

export function getTemplate(given: string | null) {
  const id = knownTemplate(given)
  return isToCome(id) ? EMPTY : TEMPLATES[id]
}
