import type { DrawnTemplateId } from '../../../../common/titles'
import { type FreeformConfig, mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { mergeTornConfig, type TornConfig } from '../templates/torn/tornConfig'

export type TitleConfig = FreeformConfig | TornConfig

/** What a video says of its own, by the template's `contentKeys`. */
export type TitleContent = Record<string, string>

interface TitleTemplate {
  mergeConfig(value: unknown): TitleConfig
  /** The settings that each video may have of its own. */
  contentKeys: readonly string[]
}

/** The drawings of these templates are in `templates/`. */
export const titleTemplates: Record<DrawnTemplateId, TitleTemplate> = {
  'tiktok-torn': {
    mergeConfig: mergeTornConfig,
    contentKeys: ['title', 'description', 'bannerLine1', 'bannerLine2'],
  },
  freeform: { mergeConfig: mergeFreeformConfig, contentKeys: ['texts'] },
}

export const isFreeform = (config: TitleConfig): config is FreeformConfig => 'layers' in config
