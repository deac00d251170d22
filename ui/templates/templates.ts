import { freeformTemplate } from './freeform/freeformTemplate'
import type { OverlayTemplate } from './overlayTemplate'
import { tornTemplate } from './torn/tornTemplate'

const stillToBuild = (id: string): OverlayTemplate<null> => ({
  id,
  mergeConfig: () => null,
  Art() {
    console.warn(`The template ${id} cannot be drawn yet.`)
    return null
  },
})

// biome-ignore lint/suspicious/noExplicitAny: each template has settings of its own
const TEMPLATES: OverlayTemplate<any>[] = [
  tornTemplate,
  stillToBuild('tiktok-gradient'),
  stillToBuild('tiktok-intro'),
  stillToBuild('tiktok-news'),
  stillToBuild('tiktok-comment'),
  stillToBuild('custom'),
  freeformTemplate,
]

/** What was made with a template that no longer exists is drawn with the first one. */
export const getTemplate = (id: string | null) =>
  TEMPLATES.find((template) => template.id === id) ?? tornTemplate
