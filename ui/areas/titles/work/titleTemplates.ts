import { isObject } from '../../../../common/configValues'
import type { TemplateId } from '../../../../common/titles'
import {
  type FreeformConfig,
  type LayerRole,
  mergeFreeformConfig,
} from '../../../../common/titles/freeformConfig'
import { type CommentConfig, mergeCommentConfig } from '../templates/comment/commentConfig'
import { type CustomImageConfig, mergeCustomConfig } from '../templates/custom/customConfig'
import { type GradientConfig, mergeGradientConfig } from '../templates/gradient/gradientConfig'
import { type IntroConfig, mergeIntroConfig } from '../templates/intro/introConfig'
import { mergeNewsConfig, type NewsConfig } from '../templates/news/newsConfig'
import { mergeTornConfig, type TornConfig } from '../templates/torn/tornConfig'

/** The settings of a template that places its texts itself. */
export type FixedConfig =
  TornConfig | GradientConfig | IntroConfig | NewsConfig | CommentConfig | CustomImageConfig

export type TitleConfig = FreeformConfig | FixedConfig

/** A design, perhaps with what a video says. */
export interface Title {
  templateId: TemplateId
  config: TitleConfig
}

/** What a video says of its own, by the keys in the template's `texts`. */
export type TitleContent = Record<string, string>

interface TitleTemplate {
  mergeConfig(value: unknown): TitleConfig
  /** The settings that each video may have of its own. */
  texts: Record<string, LayerRole>
  /** The setting that holds a picture of the user's. */
  picture?: 'bandFigure' | 'figure' | 'avatarImage' | 'image'
}

/** The drawings of these templates are in `templates/`. */
export const titleTemplates: Record<TemplateId, TitleTemplate> = {
  'tiktok-torn': {
    mergeConfig: mergeTornConfig,
    texts: { title: 'title', description: 'title', bannerLine1: 'title', bannerLine2: 'title' },
    picture: 'bandFigure',
  },
  'tiktok-gradient': {
    mergeConfig: mergeGradientConfig,
    texts: { text: 'title' },
    picture: 'figure',
  },
  'tiktok-intro': { mergeConfig: mergeIntroConfig, texts: { title: 'title', subtitle: 'title' } },
  'tiktok-news': { mergeConfig: mergeNewsConfig, texts: { tag: 'label', headline: 'title' } },
  'tiktok-comment': {
    mergeConfig: mergeCommentConfig,
    texts: { username: 'detail', comment: 'title', likeCount: 'detail' },
    picture: 'avatarImage',
  },
  custom: { mergeConfig: mergeCustomConfig, texts: {}, picture: 'image' },
  freeform: { mergeConfig: mergeFreeformConfig, texts: { texts: 'title' } },
}

/** A complete design. Until a text is written it is empty, but for a label, which is the design's own. */
export function mergeDesign(id: TemplateId, value: unknown): TitleConfig {
  const { mergeConfig, texts } = titleTemplates[id]
  const unwritten = Object.entries(texts).flatMap(([key, role]) =>
    role === 'label' ? [] : [[key, '']],
  )
  return mergeConfig({ ...Object.fromEntries(unwritten), ...(isObject(value) ? value : {}) })
}

export const isFreeform = (config: TitleConfig): config is FreeformConfig => 'layers' in config

export const contentKeysOf = (id: TemplateId) => Object.keys(titleTemplates[id].texts)

/** The addresses of the user's pictures in a title; empty where a place for one has none. */
export function picturesOf(id: TemplateId, config: TitleConfig): string[] {
  if (isFreeform(config)) return config.layers.map(({ image }) => image)
  const { picture } = titleTemplates[id]
  return picture ? [String(Reflect.get(config, picture))] : []
}

/** The same title with other pictures, in the order of `picturesOf`. */
export function withPictures<Config extends TitleConfig>(
  id: TemplateId,
  config: Config,
  pictures: string[],
): Config {
  if (isFreeform(config)) {
    const layers = config.layers.map((layer, index) => ({ ...layer, image: pictures[index] ?? '' }))
    return { ...config, layers }
  }
  const { picture } = titleTemplates[id]
  return picture ? { ...config, [picture]: pictures[0] } : config
}
