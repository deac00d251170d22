import { TEMPLATES_TO_COME } from '../../../../common/overlays'
import { freeformTemplate } from './freeform/freeformTemplate'
import type { OverlayTemplate } from './overlayTemplate'
import { tornTemplate } from './torn/tornTemplate'

const stillToBuild = (id: string): OverlayTemplate<null> => ({
  id,
  mergeConfig: () => null,
  Art: () => null,
})

// biome-ignore lint/suspicious/noExplicitAny: each template has settings of its own
const TEMPLATES: OverlayTemplate<any>[] = [
  tornTemplate,
  freeformTemplate,
  ...TEMPLATES_TO_COME.map(stillToBuild),
]

/** What was made with a template that no longer exists is drawn with the first one. */
export const getTemplate = (id: string | null) =>
  TEMPLATES.find((template) => template.id === id) ?? tornTemplate
