import type { TemplateId } from '../../../../common/titles'
import { type FreeformConfig, parseLayerTexts } from '../../../../common/titles/freeformConfig'
import { carryTexts, isWaiting, toTexts } from '../design/layerTexts'
import { FINISHED_LAYERS } from '../design/presets'
import { fixedText, hasOwnTitle } from './fixedTexts'
import {
  type FixedConfig,
  isFreeform,
  type Title,
  type TitleConfig,
  type TitleContent,
  titleTemplates,
} from './titleTemplates'
import type { TitleVideo } from './titleVideo'

/**
 * Templates that place their texts themselves have the same places as the finished designs of their names: of
 * each text, the layer there.
 */
const LAYERS: Record<TemplateId, Record<string, string>> = {
  'tiktok-torn': {
    title: 'torn-title',
    description: 'torn-desc',
    bannerLine1: 'torn-slogan1',
    bannerLine2: 'torn-slogan2',
  },
  'tiktok-gradient': { text: 'gradient-text' },
  'tiktok-intro': { title: 'intro-title', subtitle: 'intro-subtitle' },
  'tiktok-news': { tag: 'news-label', headline: 'news-headline' },
  'tiktok-comment': {
    username: 'comment-user',
    comment: 'comment-text',
    likeCount: 'comment-likes',
  },
  custom: {},
  freeform: {},
}

const placesOf = ({ templateId, config }: Title): Pick<FreeformConfig, 'layers'> => {
  const ids = Object.values(LAYERS[templateId])
  return isFreeform(config)
    ? config
    : { layers: FINISHED_LAYERS.filter(({ id }) => ids.includes(id)) }
}

const isTitle = (id: TemplateId, key: string) => titleTemplates[id].texts[key] === 'title'

type Texts = [layer: string, text: string][]

/** What was written. Until then, a title is empty, and a label or a detail is that of the design. */
function textsOf({ templateId, config }: Title, content: TitleContent): Texts {
  if (isFreeform(config)) return [...parseLayerTexts(content.texts ?? '')]
  const usual = contentOf(templateId, config)
  return Object.entries(LAYERS[templateId]).flatMap(([key, layer]): Texts => {
    const text = content[key] ?? usual[key] ?? ''
    return text === usual[key] ? [] : [[layer, text]]
  })
}

const contentOf = (
  id: TemplateId,
  config: FixedConfig,
  texts = new Map<string, string>(),
): TitleContent =>
  Object.fromEntries(
    Object.entries(LAYERS[id]).map(([key, layer]) => [
      key,
      texts.get(layer) ?? (isTitle(id, key) ? '' : fixedText(config, key)),
    ]),
  )

/** Whether there is a title, and not only texts that wait for a place. */
export function saysTitle(id: TemplateId, content: TitleContent): boolean {
  const titles =
    id === 'freeform'
      ? [...parseLayerTexts(content.texts ?? '')].filter(([layer]) => !isWaiting(layer))
      : Object.entries(content).filter(([key]) => isTitle(id, key))
  return titles.some(([, text]) => text.trim() !== '')
}

type Written = Pick<TitleVideo, 'content' | 'contentEdited' | 'stash'>

/**
 * What is written moves to another template or design. What finds no place there waits among the texts of the
 * layers. `before` is the design that the other template had until now.
 */
export function moveTexts(written: Written, from: Title, to: Title, before: TitleConfig): Written {
  const { content, contentEdited, stash } = written
  const isOther = from.templateId !== to.templateId
  const left = stash[to.templateId]
  // In earlier versions each template had texts of its own.
  if (isOther && left?.edited && saysTitle(to.templateId, left.content)) {
    const texts = left.content.texts ?? ''
    return {
      content:
        isFreeform(before) && isFreeform(to.config) && before !== to.config
          ? { texts: carryTexts(texts, before, to.config) }
          : left.content,
      contentEdited: true,
      stash: { ...stash, [from.templateId]: { content, edited: contentEdited } },
    }
  }

  const free = isFreeform(from.config) ? '' : (stash.freeform?.content.texts ?? '')
  const [waiting, others] = partition([...parseLayerTexts(free)])
  const given = toTexts([...textsOf(from, content), ...waiting])
  const texts = carryTexts(given, placesOf(from), placesOf(to))
  const next = { ...stash }
  if (isOther && !isFreeform(from.config)) {
    next[from.templateId] = {
      content: contentOf(from.templateId, from.config),
      // With no text left in it, it is still known as one that the user has written in.
      edited: hasOwnTitle(from.templateId, { ...from.config, ...content }),
    }
  }
  if (isFreeform(to.config)) return { content: { texts }, contentEdited, stash: next }

  const carried = parseLayerTexts(texts)
  const [unplaced] = partition([...carried])
  next.freeform = { content: { texts: toTexts([...others, ...unplaced]) }, edited: true }
  return { content: contentOf(to.templateId, to.config, carried), contentEdited, stash: next }
}

/** Those that wait for a place, and the others. */
const partition = (texts: Texts) =>
  [
    texts.filter(([layer]) => isWaiting(layer)),
    texts.filter(([layer]) => !isWaiting(layer)),
  ] as const
