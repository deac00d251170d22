/*
 * Checks how saved designs travel to the service and back, and what is refused on the way. The
 * tests sign in to a test service first, then either save a real design or queue an answer with
 * answerNext before listing. Most of them go through listTitleTemplates, so parsing, merging and
 * the rewriting of picture addresses are covered together.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { TemplateId } from '../../../../common/titles'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { TEMPLATE_IMAGES } from '../../../../common/titles/savedTemplates'
import { API_BASE } from '../../../online/service'
import { signIn } from '../../../testing/signIn'
import { createImageLayer, createTextLayer } from '../design/newLayers'
import { mergeCustomConfig } from '../templates/custom/customConfig'
import { picturesOf, type TitleConfig } from '../work/titleTemplates'
import { createTitleTemplate, inlineTemplateImages, listTitleTemplates } from './savedTemplates'

const PATH = '/server/title-templates'
/**
 * Written as utf8 on purpose: a picture that went through the service comes back as base64, so the
 * two forms can be told apart.
 */
const HEART = `data:image/svg+xml;utf8,${encodeURIComponent('<svg/>')}`

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  // Keeps console.error quiet, as some tests make requests fail.
  vi.spyOn(console, 'error').mockReturnValue()
  service = await signIn()
})

/**
 * The text layer comes first and the images follow in the order given, which imagesIn relies on.
 */
const design = (...images: string[]) =>
  mergeFreeformConfig({
    layers: [createTextLayer('text'), ...images.map((image) => createImageLayer(image, 'image'))],
  })
/**
 * For freeform the first entry is dropped, so that the rest lines up with the images passed to
 * design.
 */
const imagesIn = (config: TitleConfig, templateId: TemplateId = 'freeform') =>
  picturesOf(templateId, config).slice(templateId === 'freeform' ? 1 : 0)

/**
 * The default empty object turns an empty list into the error below. A design of a newer version
 * has a null config and ends there too.
 */
async function savedDesign() {
  const [{ templateId, config } = {}] = await listTitleTemplates()
  if (!templateId || !config) throw new Error('There is no design')
  return { templateId, config }
}

// Runs one freeform and one other template, since their pictures sit in different places of the
// config.
test.each<[TemplateId, TitleConfig]>([
  ['freeform', design(HEART)],
  ['custom', mergeCustomConfig({ image: HEART })],
])('pictures of %s go up on saving, and come back as they were', async (templateId, given) => {
  // Not part of the title itself, so it shows that merging and swapping pictures leave it alone.
  const captionLook = { fontSize: 90 }
  const config = { ...given, captionLook }
  await createTitleTemplate({ name: 'Son', templateId, config, shared: true })
  const saved = await savedDesign()
  // The service stores only a path; listing puts API_BASE in front of it.
  const address = expect.stringContaining(API_BASE + TEMPLATE_IMAGES)
  expect(imagesIn(saved.config, templateId)).toEqual([address])
  const applied = await inlineTemplateImages(saved)
  expect(imagesIn(applied, templateId)).toEqual([`data:image/svg+xml;base64,${btoa('<svg/>')}`])
  expect(applied.captionLook).toEqual(captionLook)
})

/** Has the service answer with a design that somebody else has made. */
function answerDesign(config: unknown, templateId = 'freeform') {
  const template = { id: '1', name: 'Son', templateId, config: JSON.stringify(config) }
  // The first entry lacks the other fields of a template. The tests expect it to be dropped
  // without losing the good one beside it.
  const templates = [{ id: 1 }, template]
  service.answerNext(PATH, () => Response.json({ templates }))
}

test('pictures are fetched from the service alone, wherever it was when they were saved', async () => {
  const path = `${TEMPLATE_IMAGES}1.png`
  // Four cases: a bare path gets API_BASE in front, the same path on another host is cut out and
  // treated alike, an address without that path becomes empty, and a data URL stays.
  answerDesign(design(path, `http://127.0.0.1:1${path}`, 'https://example.com/1.png', HEART))
  expect(imagesIn((await savedDesign()).config)).toEqual([
    API_BASE + path,
    API_BASE + path,
    '',
    HEART,
  ])
})

// The long text sits in a layer, in the separate texts of a freeform design, and in a field of a
// fixed template, which is checked by another rule.
test.each<[config: object, templateId?: string]>([
  [{ layers: [{ text: 'x'.repeat(70_000) }] }],
  [{ layers: [{ id: 'a' }], texts: JSON.stringify({ a: 'x'.repeat(70_000) }) }],
  [{ tag: 'x'.repeat(70_000) }, 'tiktok-news'],
])('a design that could be no title is left out', async (config, templateId) => {
  answerDesign(config, templateId)
  expect(await listTitleTemplates()).toEqual([])
})

// A missing version becomes NaN, which is not greater than 1, so the design is usable. Version 1
// is equal and passes; version 2 is greater, so the entry stays in the list with a null config.
test.each([
  [{ layers: [] }, true],
  [{ layers: [], version: 1 }, true],
  [{ layers: [], version: 2 }, false],
])('%j can be used: %s', async (config, expected) => {
  answerDesign(config)
  expect(await listTitleTemplates()).toEqual([
    expect.objectContaining({ name: 'Son', config: expected ? expect.anything() : null }),
  ])
})

// The first answer fails by its status. The second has status 200 and is caught only by its type,
// which is not an image.
test.each([
  ['a failure', new Response('', { status: 503 })],
  [
    'a page of the network',
    new Response('<p>Welcome</p>', { headers: { 'Content-Type': 'text/html' } }),
  ],
])('a design is not applied without its pictures: %s', async (_, answer) => {
  const path = `${TEMPLATE_IMAGES}1.png`
  answerDesign(design(path))
  service.answerNext(path, () => answer)
  await expect(inlineTemplateImages(await savedDesign())).rejects.toThrow()
})
