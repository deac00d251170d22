import { recipeOf } from '../../../project/exportWorkflow/latestExport'
import type { TextClip } from '../clips/textClip'
import { sharedConfigOf, type TitleBatch } from './titleBatch'
import type { TitlePictures } from './titlePictures'
import { contentKeysOf, mergeDesign } from './titleTemplates'
import type { TitleVideo } from './titleVideo'
import { timedFor } from './videoTimes'

/** There may be thousands of captions, and they stay the same while the user writes a title. */
const ofClips = new WeakMap<TextClip[], string>()

function clipRecipe(clips: TextClip[]): string {
  const recipe = ofClips.get(clips) ?? recipeOf(clips)
  ofClips.set(clips, recipe)
  return recipe
}

/** Of each video, what stands for all that its title depends on. */
export function titleRecipes(
  batch: TitleBatch,
  pictures: TitlePictures,
): (video: TitleVideo) => string {
  const { templateId, format } = batch
  const shared = sharedConfigOf(batch)
  const contentKeys = contentKeysOf(templateId)
  const design = Object.entries(mergeDesign(templateId, shared)).filter(
    ([key]) => !contentKeys.includes(key), // which each video has of its own
  )
  const common = recipeOf(templateId, format, JSON.parse(pictures.toText(design)))
  return ({ content, texts, durationSec }) => {
    const own = { ...shared, ...content }
    const isShortened = timedFor(own, durationSec) !== own
    return recipeOf(common, content, clipRecipe(texts), ...(isShortened ? [durationSec] : []))
  }
}
