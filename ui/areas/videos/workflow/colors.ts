import type { SectionKey } from './sections'

/** Of the clips for each section, and of the arrows that start there. */
export const SECTION_COLORS: Record<SectionKey, string> = {
  open: '#3b82f6',
  body: '#8b5cf6',
  end: '#10b981',
}
