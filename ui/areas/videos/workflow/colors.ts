import type { SectionKey } from '../sections'

/** Of each step, and of the arrows that start there. */
export const SECTION_COLORS: Record<SectionKey, string> = {
  open: '#3b82f6',
  body: '#8b5cf6',
  end: '#10b981',
}
export const SETTINGS_COLOR = '#f59e0b'
export const OUTPUT_COLOR = '#f43f5e'
export const RESULTS_COLOR = '#0ea5e9'
