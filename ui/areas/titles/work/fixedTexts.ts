import type { TemplateId } from '../../../../common/titles'
import { type FixedConfig, picturesOf, titleTemplates } from './titleTemplates'

// The texts of templates that place them themselves. As with layers, samples only show where the user can
// write, and never get into a video.

const textOf = (config: object, key: string): string => Reflect.get(config, key) ?? ''

export const sampleOf = (id: TemplateId, key: string): string =>
  textOf(titleTemplates[id].mergeConfig(null), key)

const isLabel = (id: TemplateId, key: string) => titleTemplates[id].texts[key] === 'label'

/** What the user finds in the field of a text: a label is the template's own, until they change it. */
export function editedFixedText(id: TemplateId, config: FixedConfig, key: string): string {
  const text = textOf(config, key)
  return text === sampleOf(id, key) && !isLabel(id, key) ? '' : text
}

/** Whether there is a title of the user's own, which may be a picture. */
export function hasOwnTitle(id: TemplateId, config: FixedConfig): boolean {
  const roles = Object.entries(titleTemplates[id].texts)
  return roles.length === 0
    ? picturesOf(id, config).some((picture) => picture !== '')
    : roles.some(([key, role]) => role === 'title' && editedFixedText(id, config, key).trim())
}

/** The design to keep for other videos, which write titles of their own. */
export const withSampleTitles = (id: TemplateId, config: FixedConfig): FixedConfig => ({
  ...config,
  ...Object.fromEntries(
    Object.entries(titleTemplates[id].texts)
      .filter(([, role]) => role === 'title')
      .map(([key]) => [key, sampleOf(id, key)]),
  ),
})

/** The title as it goes into the video. */
export const withoutFixedSamples = <Config extends FixedConfig>(
  id: TemplateId,
  config: Config,
): Config => ({
  ...config,
  ...Object.fromEntries(
    Object.keys(titleTemplates[id].texts).map((key) => [key, editedFixedText(id, config, key)]),
  ),
})
