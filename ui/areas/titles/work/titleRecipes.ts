import { recipeOf } from '../../../project/exportWorkflow/latestExport'
import { sharedConfigOf, type TitleBatch } from './titleBatch'
import type { TitlePictures } from './titlePictures'
import { contentKeysOf, mergeDesign } from './titleTemplates'
import type { TitleVideo } from './titleVideo'

/** Of each video, what stands for all that its title depends on. */
export function titleRecipes(
  batch: TitleBatch,
  pictures: TitlePictures,
): (video: TitleVideo) => string {
  const { templateId, format } = batch
  const contentKeys = contentKeysOf(templateId)
  const design = Object.entries(mergeDesign(templateId, sharedConfigOf(batch))).filter(
    ([key]) => !contentKeys.includes(key), // which each video has of its own
  )
  const common = recipeOf(templateId, format, JSON.parse(pictures.toText(design)))
  return ({ content, texts }) => recipeOf(common, content, texts)
}
