/*
 * Checks how the texts typed for a video live on while designs are tried out, saved and shown. The
 * typed texts are one JSON string by layer id, kept apart from the layers' own texts, which may be
 * mere samples. Most tests carry that string from one design to the next and then read what the
 * layers say without their samples. Others turn it into the layers' own texts, as for a saved
 * design, and check what a later video still shows of them.
 */
import { expect, test } from 'vitest'
import {
  type FreeformConfig,
  mergeFreeformConfig,
  textOfLayer,
} from '../../../../common/titles/freeformConfig'
import {
  bakeFreeformTexts,
  carryTexts,
  hasCustomText,
  hasOpenPlace,
  PRESET_SAMPLE_TEXTS,
  setLayerText,
  textLayers,
  withoutSamples,
} from './layerTexts'
import { createTextLayer } from './newLayers'
import { DEFAULT_FREEFORM_CONFIG as blank, TITLE_PRESETS } from './presets'

/**
 * Keyed by the ids of the presets, so that tests can pick a design by name and also run through
 * them all.
 */
const designs = {
  blank,
  ...Object.fromEntries(TITLE_PRESETS.map(({ id, config }) => [id, config])),
} as Record<'blank' | 'torn' | 'gradient' | 'intro' | 'news' | 'comment', FreeformConfig>

type Texts = Record<string, string>

/** What the layers say of which the user has written the text. */
const written = (config: FreeformConfig, texts: string): Texts =>
  Object.fromEntries(
    withoutSamples({ ...config, texts })
      .layers.filter(({ text }) => text !== '' && !PRESET_SAMPLE_TEXTS.has(text))
      .map(({ id, text }) => [id, text]),
  )

/** Chooses one design after the other for a video with these texts, and tells what each then says. */
function tryOut(first: FreeformConfig, texts: Texts, ...others: FreeformConfig[]) {
  // Both are carried along: each step starts from the string and the design that the step before
  // left behind, so texts that wait for a place are passed on too.
  let video = JSON.stringify(texts)
  let from = first
  return others.map((to) => {
    video = carryTexts(video, from, to)
    from = to
    return written(to, video)
  })
}

// Comment has one place, so the smaller text waits there under a marked id and takes the second
// place in torn. Back in blank, both texts stand where they were typed.
test('the largest text goes to the largest layer, the next to the next', () => {
  const texts = { title: 'Giảm 50%', sub: 'Chỉ hôm nay' }
  const { news, intro, comment, torn } = designs
  expect(tryOut(blank, texts, news, intro, comment, torn, blank)).toEqual([
    { 'news-headline': 'Giảm 50%', 'news-label': 'Chỉ hôm nay' },
    { 'intro-title': 'Giảm 50%', 'intro-subtitle': 'Chỉ hôm nay' },
    { 'comment-text': 'Giảm 50%' }, // the other has no place, and is back with the next design
    { 'torn-title': 'Giảm 50%', 'torn-desc': 'Chỉ hôm nay' },
    texts,
  ])
})

test.each(Object.entries(designs))('trying out a design changes nothing: %s', (_, design) => {
  const typed = { title: 'Giảm 50%', sub: 'Chỉ hôm nay' }
  expect(tryOut(blank, typed, design, blank)[1]).toEqual(typed)
  // Fills all text layers of the design, details included, so that more texts have to wait in
  // blank than it has places for.
  const all = JSON.stringify(
    Object.fromEntries(textLayers(design).map(({ id }) => [id, `Chữ ${id}`])),
  )
  // To the letter, for an export goes by it.
  expect(carryTexts(carryTexts(all, design, blank), blank, design)).toBe(all)
})

// Edits are made under the ids of the news design and must reach the layers of blank. A cleared
// text stays as an empty entry, and an empty text takes no place in another design.
test('what was changed or deleted in one design is so in the next', () => {
  const { news } = designs
  const inNews = carryTexts('{"title":"A","sub":"B"}', blank, news)
  const changed = setLayerText(inNews, 'news-headline', 'C')
  expect(written(blank, carryTexts(changed, news, blank))).toEqual({ title: 'C', sub: 'B' })
  const cleared = setLayerText(inNews, 'news-label', '')
  expect(written(blank, carryTexts(cleared, news, blank))).toEqual({ title: 'A' })
})

// Only texts whose id belongs to a layer of the earlier design, or that are marked as waiting, are
// carried. B has neither, so it must not turn up as the label of the news.
test('the text of a layer that the user has removed does not come back', () => {
  const removed = { ...blank, layers: blank.layers.slice(0, 1) }
  const typed = { title: 'A', sub: 'B' }
  expect(tryOut(removed, typed, designs.news)).toEqual([{ 'news-headline': 'A' }])
})

// The user's name is a detail: it is never given to another layer, but waits under its own id and
// returns with the comment design.
test('who comments is said by no other design', () => {
  const typed = { 'comment-user': '@lan', 'comment-text': 'Đẹp quá' }
  expect(tryOut(designs.comment, typed, blank, designs.comment)).toEqual([
    { title: 'Đẹp quá' },
    typed,
  ])
})

/**
 * Its id is in no preset, so once it has a text of its own, that is no sample. It is made large to
 * compete with the title for a place.
 */
const SHOP = { ...createTextLayer('shop'), fontSize: 120 }

test('a saved design says nothing of an old video but what the user has added to it', () => {
  const design = { ...blank, layers: [...blank.layers, SHOP] }
  const texts = JSON.stringify({ title: 'Son 199k', sub: 'Chỉ hôm nay', shop: 'Shop Lan' })
  // The typed texts now stand in the layers themselves, and the string of the video is empty.
  const saved = mergeFreeformConfig(bakeFreeformTexts({ ...design, texts }))
  const shown = (config: FreeformConfig) => withoutSamples(config).layers.map(({ text }) => text)
  // Title and sub are known as samples by their ids, even though their words are no longer those
  // of the preset.
  expect(shown(saved)).toEqual(['', '', 'Shop Lan'])
  expect([hasCustomText(saved), hasOpenPlace(saved)]).toEqual([false, true])
  expect(saved.layers.map(({ text }) => text)).toEqual(['Son 199k', 'Chỉ hôm nay', 'Shop Lan'])

  // Titles go to the places for them, however large the name of the shop is.
  const moved = carryTexts('{"news-headline":"Áo mới"}', designs.news, saved)
  expect(shown({ ...saved, texts: moved })).toEqual(['Áo mới', '', 'Shop Lan'])
})

test.each<[string, Texts, string[]]>([
  ['that of the design', {}, ['TIN NÓNG', 'Mới']],
  ['none that was cleared', { 'news-label': '' }, ['Mới']],
  ['none of an old video', { 'news-label': 'Chỉ hôm nay' }, ['Mới']],
])('a saved design has a label: %s', (_, typed, expected) => {
  // A label is baked even when cleared or never typed. An empty one stays empty instead of falling
  // back to the preset's words, and one from an old video no longer matches a preset text, so it
  // does not go along.
  const design = { ...designs.news, texts: JSON.stringify({ 'news-headline': 'Cũ', ...typed }) }
  const saved = mergeFreeformConfig(bakeFreeformTexts(design))
  const { layers } = withoutSamples({ ...saved, texts: '{"news-headline":"Mới"}' })
  expect(layers.flatMap(({ text }) => text || [])).toEqual(expected)
})

// Merging must add, drop or reorder nothing in a preset, or an untouched design would look
// changed.
test('presets have samples, which are not the texts of the user', () => {
  for (const design of Object.values(designs)) {
    expect(hasCustomText(design)).toBe(false)
    const shown = withoutSamples(design)
    expect(shown.layers.map((layer) => textOfLayer(shown, layer)).join('')).toBe('')
    // Whether a design was changed is told by its JSON.
    expect(JSON.stringify(mergeFreeformConfig(design))).toBe(JSON.stringify(design))
  }
})

// Only what is typed for this video counts, and only in a text layer. Typed words count even if
// they equal a sample, but blanks do not.
test.each([
  [{ text: ' TIN NÓNG ' }, '', false],
  [{ text: '  ' }, '', false],
  [{ text: 'Của tôi' }, '', false], // that of all videos
  [{ text: 'TIN NÓNG' }, '{"a":"TIN NÓNG"}', true], // typed for this video
  [{ text: 'Của tôi' }, '{"a":" "}', false],
  [{ kind: 'box', text: 'Của tôi' }, '', false],
])('%j with the texts %j has a text of the user: %s', (layer, texts, expected) => {
  const config = mergeFreeformConfig({ texts, layers: [{ id: 'a', ...layer }] })
  expect(hasCustomText(config)).toBe(expected)
})

test('a label goes along with a text, unless the user wants none, and no made-up viewer does', () => {
  const shown = (design: FreeformConfig, texts: Texts) =>
    withoutSamples({ ...design, texts: JSON.stringify(texts) })
      .layers.filter(({ kind }) => kind === 'text')
      .map(({ text }) => text)
  expect(shown(designs.news, { 'news-headline': 'Mới' })).toEqual(['TIN NÓNG', 'Mới'])
  // An empty entry differs from a missing one: it says that the user wants no label, so the sample
  // must not step in.
  expect(shown(designs.news, { 'news-headline': 'Mới', 'news-label': '' })).toEqual(['', 'Mới'])
  expect(shown(designs.comment, { 'comment-text': 'Đẹp quá' })).toEqual(['', 'Đẹp quá', ''])
})

// None of these ids is in a preset, so the samples are known by their words and the rest by the
// role. The buyer has the largest font, yet the title goes to the price, as a detail is no place
// for titles.
test('a new design says itself which of its texts are labels and details', () => {
  const sale = mergeFreeformConfig({
    layers: [
      { id: 'sale-price', fontSize: 50, text: 'Tiêu đề của bạn' },
      { id: 'sale-label', fontSize: 40, role: 'label', text: 'TIN NÓNG' },
      { id: 'sale-buyer', fontSize: 90, role: 'detail', text: '@nguoixem' },
    ],
  })
  const texts = carryTexts('{"title":"Giảm 50%"}', blank, sale)
  const shown = withoutSamples({ ...sale, texts }).layers.map(({ text }) => text)
  expect(shown).toEqual(['Giảm 50%', 'TIN NÓNG', ''])
  // Here the role comes from the design that is left, so the name waits and fills no title of
  // blank.
  expect(tryOut(sale, { 'sale-buyer': '@lan' }, blank)).toEqual([{}])
})

// Unreadable JSON counts as no texts, and values that are not strings are dropped. A text that is
// replaced keeps its position in the string.
test.each([
  ['', '{"a":"b"}'],
  ['not JSON', '{"a":"b"}'],
  ['{"a":"c","d":"e","f":5}', '{"a":"b","d":"e"}'],
])('a text is set in %j', (texts, expected) => {
  expect(setLayerText(texts, 'a', 'b')).toBe(expected)
})
