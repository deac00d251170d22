import { z } from 'zod'
import { listOf, text } from '../../../../common/checks'
import { isObject } from '../../../../common/configValues'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import { knownTemplate, type TemplateId } from '../../../../common/titles'
import {
  isTitle,
  isTitleText,
  savedTemplateRecord,
  TEMPLATE_IMAGES,
} from '../../../../common/titles/savedTemplates'
import { logInfo } from '../../../client/logging'
import { toDataUrl } from '../../../kit/toDataUrl'
import { API_BASE } from '../../../online/service'
import {
  fetchServiceJson,
  LONGEST_WAIT_MS,
  type ServiceRequest,
} from '../../../online/serviceRequest'
import { withoutTitles } from '../work/fixedTexts'
import { pickContent } from '../work/titleBatch'
import {
  isFreeform,
  mergeDesign,
  picturesOf,
  type TitleConfig,
  withPictures,
} from '../work/titleTemplates'

/** Pictures take longer, also those of a shop with a slow connection. */
const LONGEST_TRANSFER_MS = 10 * LONGEST_WAIT_MS

/** A failure is in the log when it rejects. */
function ask<Answer>(
  operation: string,
  path: string,
  form: z.ZodType<Answer>,
  request: ServiceRequest = {},
) {
  logInfo(`[title-templates] ${operation}`)
  return fetchServiceJson(`/server/title-templates${path}`, form, {
    signal: AbortSignal.timeout(LONGEST_WAIT_MS),
    ...request,
    logLabel: `[title-templates] ${operation}`,
    failureText: 'Không lưu được mẫu. Thử lại sau ít phút.',
  })
}

/**
 * Members of a team may have different versions of the application. This number goes up whenever the one before
 * would draw a new design wrongly, or save it so.
 */
const DESIGN_VERSION = 1

/** A design as it is saved, with the look of captions. */
export type SavedDesign = TitleConfig & { captionLook?: unknown }

export interface Design {
  templateId: TemplateId
  config: SavedDesign
}

async function withImages(
  { templateId, config }: Design,
  change: (image: string) => string | Promise<string>,
): Promise<SavedDesign> {
  const images = picturesOf(templateId, config).map((image) => image && change(image))
  return withPictures(templateId, config, await Promise.all(images))
}

/** What stands in place of a picture may come from anybody, and must lead nowhere but to the service. */
function addressOf(image: string) {
  if (image.startsWith('data:image/')) return image
  const at = image.indexOf(TEMPLATE_IMAGES)
  return at < 0 ? '' : API_BASE + image.slice(at)
}

/** A design of titles that the user, or someone in their team, keeps at the service; null for one of a newer version. */
const savedTemplate = savedTemplateRecord
  .transform(({ config, ...template }) => {
    const given = parseJsonOrNull(config)
    const templateId = knownTemplate(template.templateId)
    if (isObject(given) && Number(given.version) > DESIGN_VERSION) {
      return { ...template, templateId, config: null }
    }
    const whole = mergeDesign(templateId, given)
    // What earlier versions have saved may say what only was a sample.
    const design = isFreeform(whole) ? whole : withoutTitles(templateId, whole)
    const pictures = picturesOf(templateId, design).map(addressOf)
    // Earlier versions called it "subtitleStyle".
    const captionLook = isObject(given) ? (given.captionLook ?? given.subtitleStyle) : undefined
    const saved: SavedDesign = { ...withPictures(templateId, design, pictures), captionLook }
    return { ...template, templateId, config: saved }
  })
  .refine(
    ({ templateId, config }) =>
      !config ||
      (isFreeform(config)
        ? isTitle(config)
        : Object.values(pickContent(templateId, config)).every(isTitleText)),
  )
export type SavedTitleTemplate = z.infer<typeof savedTemplate>

export async function listTitleTemplates(): Promise<SavedTitleTemplate[]> {
  const { templates } = await ask('list', '', z.object({ templates: listOf(savedTemplate) }))
  return templates
}

export interface NewTitleTemplate extends Design {
  name: string
  /** With the user's team. */
  shared: boolean
}

export async function createTitleTemplate(template: NewTitleTemplate) {
  const stored = await withImages(template, (image) =>
    image.startsWith('data:image/') ? uploadTitleTemplateImage(image) : image,
  )
  const body = { ...template, config: JSON.stringify({ ...stored, version: DESIGN_VERSION }) }
  await ask('create', '', z.unknown(), { method: 'POST', body })
}

/** Answers a path, for the address of the service may change. */
async function uploadTitleTemplateImage(image: string) {
  const file = await (await fetch(image)).blob()
  const body = new FormData()
  body.append('file', file, `image.${/\/([a-z]+)/.exec(file.type)?.[1]}`)
  const { url } = await ask(
    'upload image',
    '/images',
    z.object({ url: text.startsWith(TEMPLATE_IMAGES) }),
    { method: 'POST', body, signal: AbortSignal.timeout(LONGEST_TRANSFER_MS) },
  )
  return url
}

const pathOf = (id: string) => `/${encodeURIComponent(id)}`

export async function shareTitleTemplate({ id, shared }: { id: string; shared: boolean }) {
  await ask('share', pathOf(id), z.unknown(), { method: 'PATCH', body: { shared } })
}

export async function deleteTitleTemplate(id: string) {
  await ask('delete', pathOf(id), z.unknown(), { method: 'DELETE' })
}

/** The design with the pictures themselves, so that it holds without the service. */
export const inlineTemplateImages = (design: Design) =>
  withImages(design, async (address) => {
    if (address.startsWith('data:')) return address
    const response = await fetch(address, { signal: AbortSignal.timeout(LONGEST_TRANSFER_MS) })
    const picture = await response.blob()
    if (response.ok && picture.type.startsWith('image/')) return toDataUrl(picture)
    throw new Error(`A picture was answered with ${response.status} ${picture.type}`)
  })
