/*
 * Checks the presets against the code that lays them out and measures them. Starter templates are
 * applied to a sample document to see which lanes their texts take, texts of templates and presets
 * are measured to see that they keep clear of each other, and a look recipe is applied to clips
 * with different assets.
 */
import { expect, test } from 'vitest'
import { DESIGN_CANVAS, type EditorClip } from '../../../../common/editor'
import { measureLetters } from '../../../testing/drawnLetters'
import { FREE_FOR_TEXT, measureTextSpec } from '../../../timeline/text/drawText'
import { endOf } from '../document/clipTimes'
import { findTrack } from '../document/editorDocument'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { applyRecipe, LOOK_RECIPES } from './lookRecipes'
import { applyStarterTemplate, STARTER_TEMPLATES } from './starterTemplates'
import { type PlacedText, TEXT_PRESETS } from './texts'

/**
 * One film from 0 to 8 seconds; the texts of the tested templates must end by then.
 */
const document = sampleDocument([sampleClip('film', 0, 8)])

// The keys are the numbers at the end of the lanes' names. All three texts of 'sale' are seen
// between 3 and 5 seconds, so each needs its own lane; in 'review' the first text ends at 4, just
// when the last begins, so these two share lane 2.
test.each([
  ['sale', { 4: ['SALE 50%'], 3: ['Chỉ hôm nay!'], 2: ['Nhấn giỏ hàng ngay'] }],
  ['review', { 3: ['Điểm nổi bật'], 2: ['TÊN SẢN PHẨM', 'Nhận xét thật của mình'] }],
] as const)('the texts of the template "%s" lie on as few lanes as they can', (kit, expected) => {
  const { tracks, clips, selectedClipIds } = applyStarterTemplate(document, STARTER_TEMPLATES[kit])
  // The film stays first in the list, and the new texts follow it.
  const texts = clips.slice(1)
  expect(selectedClipIds).toEqual(texts.map(({ id }) => id))
  const lanes: Record<string, string[]> = {}
  for (const { trackId, text } of texts) {
    // Looked up in the new tracks, as the sample document doesn't have the added lanes.
    const number =
      findTrack({ ...document, tracks }, trackId)
        ?.name.split(' ')
        .at(-1) ?? ''
    lanes[number] = [...(lanes[number] ?? []), text?.content ?? '']
  }
  expect(lanes).toEqual(expected)
  // The tracks that were there stay last and in their order; new lanes come before them.
  expect(tracks.slice(-2)).toEqual(document.tracks)
  expect(Math.max(...texts.map(endOf))).toBeLessThanOrEqual(8)

  // Keeps the lanes but not the texts, as when the user has removed these. Applying the template
  // again must fill the empty lanes and add none.
  const removed = { ...document, tracks }
  expect(applyStarterTemplate(removed, STARTER_TEMPLATES[kit]).tracks).toEqual(tracks)
})

/** From the upper to the lower edge, also where the user writes another line. */
function spanOf({ text, offsetY }: PlacedText, content = text.content) {
  // A text is centred on its offset, so half of its height lies on either side; one that can't be
  // measured counts as having no height.
  const half = (measureTextSpec({ ...text, content })?.height ?? 0) / 2
  const middle = DESIGN_CANVAS.height / 2 + offsetY
  return { top: middle - half, bottom: middle + half }
}

// The presets get the same seconds, 0 to 4, so that each is compared with all the others.
test.each([
  ...Object.entries(STARTER_TEMPLATES).map(([name, { texts }]) => ({ name, texts })),
  {
    name: 'presets',
    texts: Object.values(TEXT_PRESETS).map((one) => ({ ...one, from: 0, to: 4 })),
  },
])('texts lie neither over each other nor below what apps cover: $name', ({ texts }) => {
  measureLetters()
  for (const text of texts) {
    // Measured with two lines, so that the user has room for a second one.
    expect(spanOf(text, 'Một\nHai').bottom).toBeLessThanOrEqual(FREE_FOR_TEXT.bottom)
    const { top, bottom } = spanOf(text)
    // Texts clash only if they share both time and height. The strict comparisons allow one to
    // begin exactly where another ends.
    const covered = texts
      .filter((other) => other !== text && other.from < text.to && text.from < other.to)
      .filter((other) => spanOf(other).top < bottom && top < spanOf(other).bottom)
    expect(covered).toEqual([])
  }
})

test('a look gives each clip only what it can have', () => {
  const [film, song, photo] = SAMPLE_ASSETS
  // Starts at 1, so it isn't the first clip, and lasts 0.3 seconds, so the fades of 0.4 are cut to
  // 0.3. Its duck is true to show that a recipe resets it for a film or a song, while a photo
  // keeps its audioFx as they were.
  const clip: EditorClip = sampleClip('one', 1, 0.3, {
    audioFx: { denoise: false, enhance: false, duck: true },
  })
  const { color, motion } = LOOK_RECIPES.cinematic
  const fades = { fadeInSec: 0.3, fadeOutSec: 0.3 }
  const audioFx = { denoise: false, enhance: true, duck: false }
  const changeOf = (asset = film) => applyRecipe(clip, LOOK_RECIPES.cinematic, asset)
  expect(changeOf()).toEqual({ ...clip, ...fades, color, motion, audioFx })
  expect(changeOf(song)).toEqual({ ...clip, ...fades, audioFx })
  expect(changeOf(photo)).toEqual({ ...clip, ...fades, color, motion })
  // Without an asset neither colour nor sound changes, only the fade that the recipe names.
  expect(applyRecipe(clip, LOOK_RECIPES.clean, undefined)).toEqual({ ...clip, fadeInSec: 0.2 })
  // At the very start the fade is 0, whatever the clip (0.2) or the recipe (0.3) has.
  const first = { ...clip, startSec: 0, fadeInSec: 0.2 }
  expect(applyRecipe(first, LOOK_RECIPES.viral, photo).fadeInSec).toBe(0)
})
