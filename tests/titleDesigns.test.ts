/*
 * Draws the title designs in a hidden page and checks, from the measured places of their texts,
 * that no words cover each other, lie under an app's own controls or stick out of their paper.
 * beforeAll loads a bundle into the page once, and each case calls its drawDesigns with other
 * words. What comes back is plain rectangles in pixels of the 1080 by 1920 page, which the checks
 * compare in the test process.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { HiddenPage } from '../host/shell/Shell'
import { bundle } from './support/bundle'
import { startHostAlone } from './support/host'

let app: Awaited<ReturnType<typeof startHostAlone>>
let page: HiddenPage
beforeAll(async () => {
  app = await startHostAlone()
  page = await app.hiddenPages.open('/overlay-capture.html', { width: 1080, height: 1920 })
  await page.evaluate(await bundle('tests/support/titleDesigns.tsx'))
})
afterAll(() => app.stop())

type Area = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>

interface Drawn {
  name: string
  texts: { text: string; area: Area }[]
  papers: Area[]
  /** A caption and an added text. */
  timed: Area[]
}

/**
 * Areas that touch are apart. From top to bottom an overlap of one pixel is allowed, too: a bottom
 * of 101 passes above a top of 100, and 102 doesn't.
 */
const areApart = (one: Area, other: Area) =>
  one.right <= other.left ||
  other.right <= one.left ||
  one.bottom <= other.top + 1 ||
  other.bottom <= one.top + 1

/** Apps show their tabs, their buttons and the caption of a video over it. */
const isInTheOpen = ({ left, top, right, bottom }: Area) =>
  left >= 40 && top >= 180 && bottom <= 1570 && right <= (bottom > 850 ? 910 : 1040)

const VI =
  'Bí quyết phối đồ công sở cho nàng thấp bé nhẹ cân mà ai nhìn cũng tưởng cao thêm năm phân'
const EN =
  'How I wash white shirts until they look brand new, with no bleach and in under ten minutes'

test.each([
  ['a short title', 'Giảm 50%', ''],
  ['a long title in Vietnamese', VI, 'Mẹo thứ ba nhà ai cũng làm được ngay hôm nay'],
  ['a long title in English', EN, 'The third trick works in every home, try it today'],
  ['a hashtag', 'Xem #vayhoanhimuahesieuxinhgiare2027', '#khuyenmaichimotngayduynhat'],
])('every word can be read in all designs: %s', async (_, title, sub) => {
  const said =
    'Hôm nay shop có váy hoa mới về, vải mát lắm, xem thêm ở https://shopminhthao.vn/vay-hoa'
  // The call is evaluated as source text, so the words go in as JSON, which keeps quotes and
  // accents intact.
  const typed = JSON.stringify({ title, sub })
  const designs = await page.evaluate(`module.drawDesigns(${typed}, ${JSON.stringify(said)})`)
  expect(designs).toHaveLength(6)
  for (const { name, texts, papers, timed } of designs as Drawn[]) {
    const areas = [...texts.map(({ area }) => area), ...timed]
    expect(
      texts.map(({ text }) => text),
      name,
    ).toContain(title)
    for (const [index, area] of areas.entries()) {
      // The room at the right depends on the height: an area that ends at 800 may reach 1040, one
      // that ends at 900 just 910.
      expect(area, `${name}: ${index}`).toSatisfy(isInTheOpen)
      // Comparing with the earlier areas alone meets each pair once.
      const others = areas.slice(0, index)
      expect(
        others.filter((other) => !areApart(area, other)),
        `${name}: ${index}`,
      ).toEqual([])
    }
    // A paper reaches around all texts that it touches, and has none in time on it.
    for (const paper of papers.filter(({ top, bottom }) => bottom - top < 1900)) {
      // Papers of 1900 pixels or more were left out above, as they lie behind nearly the whole
      // picture. The text stands in both arrays so that a failure names it.
      for (const { area, text } of texts.filter(({ area }) => !areApart(area, paper))) {
        expect([text, area.top >= paper.top, area.bottom <= paper.bottom]).toEqual([
          text,
          true,
          true,
        ])
      }
      expect(
        timed.filter((area) => !areApart(area, paper)),
        name,
      ).toEqual([])
    }
  }
})
