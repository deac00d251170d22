/*
 * Checks which written texts are offered for a video, how large and how high they are set, and
 * when taking an offer replaces an earlier one. The size checks run real texts through the offers,
 * and the last test chains documents to follow one text through several tries.
 */
import { beforeAll, expect, test } from 'vitest'
import type { AiCopyKind } from '../../../../../common/assistant'
import { measureLetters } from '../../../../testing/drawnLetters'
import { sampleClip, sampleDocument } from '../../gallery/sampleDocument'
import { offersOf, takeOffer } from './copyOffers'

beforeAll(measureLetters)

const lines = (count: number) => Array.from({ length: count }, (_, line) => `Dòng ${line}`)

// Closing hashtags go, but "#1" stays because it has no letter. Hooks are split at line breaks and
// lose their numbers. Twelve lines are too high, and the long address can't be shown large enough.
test.each<[AiCopyKind, string, string[]]>([
  [
    'caption',
    'Shop #1 về váy\nMua ngay! #sale50 #váy_hoa\n#xuhuong',
    ['Shop #1 về váy\nMua ngay!'],
  ],
  ['hook', '1. Khoan lướt đã\n\n2. Đừng mua vội', ['Khoan lướt đã', 'Đừng mua vội']],
  ['hashtags', '#vay #hoa', []],
  ['script', lines(12).join('\n'), []],
  ['rewrite', 'Xem https://shop.example/a-very-long-address-that-nobody-reads', []],
])('of a %s, only what fits is for the video', async (kind, written, offered) => {
  const offers = await offersOf(kind, written)
  expect(offers.map(({ text }) => text.content)).toEqual(offered)
})

test('a long text is smaller, and stays above the lower edge', async () => {
  const [short, long] = [
    ...(await offersOf('script', 'A')),
    ...(await offersOf('script', lines(7).join('\n'))),
  ]
  expect(short).toMatchObject({ text: { fontSize: 64 }, offsetY: 500 })
  expect(long?.text.fontSize).toBe(48)
  expect(long?.offsetY).toBeLessThan(500)
})

test('another line takes the place of the one that was tried before, but not elsewhere', async () => {
  const offers = await offersOf('hook', 'Một\nHai')
  const [one, two] = offers
  if (!one || !two) throw new Error('There are no offers')
  const first = takeOffer(sampleDocument([sampleClip('film', 0, 10)]), 0, one, offers)
  const said = (all: typeof first) => all.clips.flatMap(({ text }) => text?.content ?? [])
  // Both tries start from the same document. At second 1 the first text is still shown and gets
  // replaced; at second 6 it is over, so the other is added.
  expect(said(takeOffer(first, 1, two, offers))).toEqual(['Hai'])
  expect(said(takeOffer(first, 6, two, offers))).toEqual(['Một', 'Hai'])
  // Second 10 is where the film ends; a text put there must still be found and replaced.
  const last = takeOffer(sampleDocument([sampleClip('film', 0, 10)]), 10, one, offers)
  expect(said(takeOffer(last, 10, two, offers))).toEqual(['Hai'])
})
