/*
 * Pairs each template's id with the component that draws it and the function that completes its
 * settings. Callers take both from one entry, so that the settings they draw are of the shape the
 * component expects.
 */
import { knownTemplate, type TemplateId } from '../../../../common/titles'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { CommentArt } from './comment/CommentArt'
import { mergeCommentConfig } from './comment/commentConfig'
import { CustomArt } from './custom/CustomArt'
import { mergeCustomConfig } from './custom/customConfig'
import { FreeformArt } from './freeform/FreeformArt'
import { GradientArt } from './gradient/GradientArt'
import { mergeGradientConfig } from './gradient/gradientConfig'
import { IntroArt } from './intro/IntroArt'
import { mergeIntroConfig } from './intro/introConfig'
import { NewsArt } from './news/NewsArt'
import { mergeNewsConfig } from './news/newsConfig'
import type { OverlayTemplate } from './overlayTemplate'
import { TornArt } from './torn/TornArt'
import { mergeTornConfig } from './torn/tornConfig'

// biome-ignore lint/suspicious/noExplicitAny: each template has settings of its own
type AnyTemplate = OverlayTemplate<any>

/**
 * The Record type makes the compiler ask for an entry whenever TemplateId gains a member. It does
 * not check that Art and mergeConfig of an entry belong together, because AnyTemplate lets any
 * settings through.
 */
const TEMPLATES: Record<TemplateId, AnyTemplate> = {
  'tiktok-torn': { Art: TornArt, mergeConfig: mergeTornConfig },
  'tiktok-gradient': { Art: GradientArt, mergeConfig: mergeGradientConfig },
  'tiktok-intro': { Art: IntroArt, mergeConfig: mergeIntroConfig },
  'tiktok-news': { Art: NewsArt, mergeConfig: mergeNewsConfig },
  'tiktok-comment': { Art: CommentArt, mergeConfig: mergeCommentConfig },
  custom: { Art: CustomArt, mergeConfig: mergeCustomConfig },
  freeform: { Art: FreeformArt, mergeConfig: mergeFreeformConfig },
}

/**
 * The id may be null or any string, so knownTemplate turns it into a key of the table first.
 */
export const getTemplate = (id: string | null) => TEMPLATES[knownTemplate(id)]
