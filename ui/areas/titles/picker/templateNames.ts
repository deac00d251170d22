import type { TemplateId } from '../../../../common/titles'

/** The keys of their names. */
export const TEMPLATE_NAMES = {
  'tiktok-torn': 'autoThumbnail.templates.tiktokTorn',
  'tiktok-gradient': 'autoThumbnail.templates.tiktokGradient',
  'tiktok-intro': 'autoThumbnail.templates.tiktokIntro',
  'tiktok-news': 'autoThumbnail.templates.tiktokNews',
  'tiktok-comment': 'autoThumbnail.templates.tiktokComment',
  custom: 'autoThumbnail.templates.custom',
  freeform: 'autoThumbnail.templates.freeform',
} as const satisfies Record<TemplateId, string>
