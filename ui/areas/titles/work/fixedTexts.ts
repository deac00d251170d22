import type { TemplateId } from '../../../../common/titles'
import { type FixedConfig, picturesOf, titleTemplates } from './titleTemplates'

// The texts of templates that place them themselves. Samples only show where the user can write, and never
// get into a video, as with layers.

export const sampleOf = (id: TemplateId, key: string): string =>
  String(Reflect.get(titleTemplates[id].mergeConfig(null), key))

export const fixedText = (config: FixedConfig, key: string): string =>
  String(Reflect.get(config, key) ?? '')

/** Whether there is a title of the user's own, which may be a picture. */
export function hasOwnTitle(id: TemplateId, config: FixedConfig): boolean {
  const roles = Object.entries(titleTemplates[id].texts)
  return roles.length === 0
    ? picturesOf(id, config).some((picture) => picture !== '')
    : roles.some(([key, role]) => role === 'title' && fixedText(config, key).trim() !== '')
}

/** Has each empty text show what it could say. */
export const withFixedSamples = (id: TemplateId, config: FixedConfig): FixedConfig => ({
  ...config,
  ...Object.fromEntries(
    Object.keys(titleTemplates[id].texts).map((key) => [
      key,
      fixedText(config, key) || sampleOf(id, key),
    ]),
  ),
})

/** The design to keep for other videos, which get titles of their own. */
export const withoutTitles = (id: TemplateId, config: FixedConfig): FixedConfig => ({
  ...config,
  ...Object.fromEntries(
    Object.entries(titleTemplates[id].texts).flatMap(([key, role]) =>
      role === 'title' ? [[key, '']] : [],
    ),
  ),
})
