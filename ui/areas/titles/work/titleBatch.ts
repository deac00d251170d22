import { forEachTemplate, TEMPLATE_IDS, type TemplateId } from '../../../../common/titles'
import {
  type FreeformLayer,
  isLayerDrawable,
  mergeFreeformConfig,
  mergeFreeformLayer,
} from '../../../../common/titles/freeformConfig'
import { baseName } from '../../../kit/format'
import { isClipVisible } from '../clips/textClip'
import type { TextLook } from '../clips/textLook'
import { arrangeTitle } from '../design/arrangeTitle'
import { hasCustomText, hasOpenPlace, withoutSamples } from '../design/layerTexts'
import { loadLettersOf } from '../design/measureText'
import { hasOwnTitle } from './fixedTexts'
import { moveTexts, saysTitle } from './moveTexts'
import { isReference } from './titlePictures'
import {
  contentKeysOf,
  isFreeform,
  mergeDesign,
  picturesOf,
  type Title,
  type TitleConfig,
  type TitleContent,
} from './titleTemplates'
import type { TitleDesigns, TitleFormat, TitleState, TitleVideo } from './titleVideo'
import { timedFor } from './videoTimes'

/** The videos of a project that get titles, and how these look. It is kept with the project. */
export interface TitleBatch extends TitleDesigns {
  templateId: TemplateId
  videos: TitleVideo[]
  selectedId: string | null
  format: TitleFormat
  captionLook: TextLook
}

export const sharedConfigOf = ({ designs, templateId }: TitleBatch) => designs[templateId]

export const selectedVideoOf = ({ videos, selectedId }: TitleBatch) =>
  videos.find(({ id }) => id === selectedId) ?? videos[0] ?? null

/** The design with what a video says. */
export const videoConfig = (config: TitleConfig, video: TitleVideo | null): TitleConfig => ({
  ...config,
  ...video?.content,
})

type Design = Pick<TitleState, 'templateId' | 'sharedConfig'>

/** What is known of videos, by the design. With each letter, hundreds are asked for and one has changed. */
const designed = new WeakMap<TitleConfig, WeakMap<TitleVideo, boolean>>()

/** Whether a video has a text of the user's, or the design has no place for any. */
export function isVideoDesigned(design: Design, video: TitleVideo): boolean {
  const known = designed.get(design.sharedConfig) ?? new WeakMap<TitleVideo, boolean>()
  designed.set(design.sharedConfig, known)
  const answer = known.get(video) ?? findDesigned(design, video)
  known.set(video, answer)
  return answer
}

function findDesigned({ templateId, sharedConfig }: Design, video: TitleVideo): boolean {
  if (hasClips(video)) return true
  const own = videoConfig(sharedConfig, video)
  if (!isFreeform(own)) return hasOwnTitle(templateId, own)
  return hasCustomText(own) || !hasOpenPlace(own)
}

/** Whether any text in time is seen, which one after the end of the video is not. */
const hasClips = ({ texts, durationSec }: TitleVideo) =>
  texts.some((clip) => isClipVisible(clip) && clip.startSec < (durationSec || clip.endSec))

/** Whether there is anything to show: in the design, or else in each video. */
export const isTemplateReady = (design: Design, videos: TitleVideo[]): boolean =>
  (videos.length > 0 && videos.every(hasClips)) || canShow(design)

const canShow = ({ templateId, sharedConfig }: Design) =>
  isFreeform(sharedConfig)
    ? sharedConfig.layers.some(
        (layer) => layer.kind === 'text' || isLayerDrawable(sharedConfig, layer),
      )
    : contentKeysOf(templateId).length > 0 || hasOwnTitle(templateId, sharedConfig)

const NO_TITLE: Title = { templateId: 'freeform', config: mergeFreeformConfig({ layers: [] }) }

/** The templates of the older screen that the user has written in, and may want back. */
export const fixedTemplates = ({ templateId, designs, videos }: TitleBatch): TemplateId[] =>
  TEMPLATE_IDS.filter((id) => {
    const design = designs[id]
    if (isFreeform(design)) return false
    const isWritten = hasOwnTitle(id, design) || videos.some(({ stash }) => stash[id]?.edited)
    return isWritten || id === templateId
  })

/** What is seen of a title in its video, from a design with what the video says. */
export function finishedTitle({ templateId, config }: Title): Title {
  if (isFreeform(config)) return { templateId, config: arrangeTitle(withoutSamples(config)) }
  return hasOwnTitle(templateId, config) ? { templateId, config } : NO_TITLE
}

/** The same, measured with its own letters. */
export async function exportedTitle(batch: TitleBatch, video: TitleVideo): Promise<Title> {
  const config = timedFor(videoConfig(sharedConfigOf(batch), video), video.durationSec)
  if (isFreeform(config)) await loadLettersOf(withoutSamples(config))
  return finishedTitle({ templateId: batch.templateId, config })
}

/** The layers of a design whose pictures were lost. */
export function withoutPicture({ templateId, sharedConfig }: Design): FreeformLayer[] {
  const layers = isFreeform(sharedConfig)
    ? sharedConfig.layers
    : picturesOf(templateId, sharedConfig).map((image) =>
        mergeFreeformLayer({ kind: 'image', image }, 0),
      )
  return layers.filter(({ image }) => isReference(image))
}

export const pickContent = (templateId: TemplateId, config: object): TitleContent =>
  Object.fromEntries(
    contentKeysOf(templateId).map((key) => {
      const value: unknown = Reflect.get(config, key)
      return [key, typeof value === 'string' ? value : '']
    }),
  )

export function withNewVideos(batch: TitleBatch, paths: string[]): TitleBatch {
  const known = new Set(batch.videos.map(({ path }) => path))
  const added = [...new Set(paths)]
    .filter((path) => !known.has(path))
    .map((path) => ({
      id: crypto.randomUUID(),
      path,
      fileName: baseName(path),
      durationSec: null,
      content: pickContent(batch.templateId, sharedConfigOf(batch)),
      contentEdited: false,
      stash: {},
      texts: [],
      captionStage: 'idle' as const,
    }))
  return { ...batch, videos: [...batch.videos, ...added] }
}

/** The designs keep their looks. What they say was meant for the videos that are gone. */
export function withoutVideos(batch: TitleBatch): TitleBatch {
  const unwritten = (id: TemplateId): TitleConfig => ({
    ...batch.designs[id],
    ...pickContent(id, mergeDesign(id, null)),
  })
  return { ...batch, designs: forEachTemplate(unwritten), videos: [] }
}

export const withSharedConfig = (batch: TitleBatch, config: TitleConfig): TitleBatch => ({
  ...batch,
  designs: { ...batch.designs, [batch.templateId]: config },
})

export function withContent(batch: TitleBatch, given: object): TitleBatch {
  const selected = selectedVideoOf(batch)
  const content = pickContent(batch.templateId, given)
  const videos = batch.videos.map((video) =>
    video === selected ? { ...video, content, contentEdited: true } : video,
  )
  return { ...batch, videos }
}

/** All videos say what the selected one says, also those that are added later. */
export function withContentForAll(batch: TitleBatch): TitleBatch {
  const selected = selectedVideoOf(batch)
  const config = videoConfig(sharedConfigOf(batch), selected)
  const content = pickContent(batch.templateId, config)
  const videos = batch.videos.map((video) => ({ ...video, content, contentEdited: false }))
  const next = { ...withSharedConfig(batch, config), videos }
  if (isFreeform(config) || !selected?.contentEdited) return next
  // Those that this template has no place for go along, unless an earlier version has left titles there.
  const { freeform } = next.designs
  const waiting = selected.stash.freeform?.content ?? {}
  const isTaken = [waiting, pickContent('freeform', freeform)].some((one) =>
    saysTitle('freeform', one),
  )
  if (isTaken) return next
  return { ...next, designs: { ...next.designs, freeform: { ...freeform, ...waiting } } }
}

/** Chooses a template as it was left, or with a finished design. What is written moves along. */
export function withTemplate(batch: TitleBatch, id: TemplateId, given?: TitleConfig): TitleBatch {
  if (id === batch.templateId && !given) return batch
  const config = given ?? batch.designs[id]
  if (batch.videos.length === 0) return withDesign(batch, id, config)
  // So does what was written for all videos at once, unless the design says something itself.
  const stash = forEachTemplate((one) => ({
    content: pickContent(one, batch.designs[one]),
    edited: true,
  }))
  const { templateId } = batch
  const own = pickContent(id, config)
  const hasOwn = given !== undefined && saysTitle(id, own)
  const moved = moveTexts(
    { content: stash[templateId].content, contentEdited: true, stash },
    { templateId, config: sharedConfigOf(batch) },
    { templateId: id, config },
    batch.designs[id],
  )
  const next = withDesign(batch, id, { ...config, ...(hasOwn ? own : moved.content) })
  const designs = forEachTemplate((one) =>
    one === id || hasOwn
      ? next.designs[one]
      : { ...next.designs[one], ...moved.stash[one]?.content },
  )
  return { ...next, designs }
}

/** What was written for a video stays its own; all others say what the design says. */
function withDesign(batch: TitleBatch, id: TemplateId, config: TitleConfig): TitleBatch {
  const { templateId } = batch
  const from = { templateId, config: sharedConfigOf(batch) }
  const to = { templateId: id, config }
  const videos = batch.videos.map((video): TitleVideo => {
    const moved = moveTexts(video, from, to, batch.designs[id])
    const content = moved.contentEdited ? moved.content : pickContent(id, config)
    return { ...video, ...moved, content }
  })
  return { ...batch, templateId: id, designs: { ...batch.designs, [id]: config }, videos }
}

/** Takes designs and texts back to what they were. The list of videos stays. */
export function withPast(batch: TitleBatch, given: TitleBatch): TitleBatch {
  // What was written for videos that are all gone by now is not meant for new ones.
  const isOfThese = given.videos.some(({ id }) => batch.videos.some((video) => video.id === id))
  const past = isOfThese ? given : withoutVideos(given)
  const back = withDesign(batch, past.templateId, sharedConfigOf(past))
  const videos = back.videos.map((video) => {
    const before = past.videos.find(({ id }) => id === video.id)
    if (!before) return video
    const { content, contentEdited, stash, texts } = before
    return { ...video, content, contentEdited, stash, texts }
  })
  const { selectedId, format } = batch
  return { ...past, selectedId, format, videos }
}

/** The paths of the videos that say something else than before; none where the design is another one too. */
export function changedSince(before: TitleBatch, after: TitleBatch): string[] {
  if (sharedConfigOf(before) !== sharedConfigOf(after)) return []
  const says = ({ path, content, texts }: TitleVideo) => JSON.stringify([path, content, texts])
  const known = new Set(before.videos.map(says))
  return after.videos.filter((video) => !known.has(says(video))).map(({ path }) => path)
}
