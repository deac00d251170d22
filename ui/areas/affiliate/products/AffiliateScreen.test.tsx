/*
 * Tests how price ranges are written, then walks through the affiliate screen in its gallery
 * scene: paging, a failed page, trying again and searching. The steps build on each other, as each
 * starts from the page that the one before left on screen.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { answerNext } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { press } from '../../../testing/press'
import { fill, render } from '../../../testing/render'
import { AffiliatePage } from '../gallery/AffiliatePage'
import { formatPriceRange } from './numbers'

// The labels pressed and read below are the English ones. Numbers keep their Vietnamese form,
// hence "12,5%".
await i18n.changeLanguage('en')

test.each([
  [150_000, 290_000, '150.000₫ - 290.000₫'],
  [150_000, 150_000, '150.000₫'],
  [150_000, null, '150.000₫'],
  [null, 290_000, ''],
])('prices from %j to %j are "%s"', (minPriceVnd, maxPriceVnd, text) => {
  expect(formatPriceRange({ minPriceVnd, maxPriceVnd })).toBe(text)
})

test('a page that can not be loaded can be tried again, and a search begins at its first page', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  await render(<AffiliatePage />)
  const sees = (text: string) =>
    expect.poll(() => document.querySelector('[data-slot=screen]')?.textContent).toContain(text)
  await press('A thousand products')
  await sees('1-24 / 1000')
  // Set only after the first page has arrived, so the failure meets the request for the second.
  // Retry then asks for that same page and gets products 25 to 48.
  answerNext('/server/public/affiliate', () => new Response(null, { status: 503 }))
  await press('Next')
  await sees("Couldn't load products.")
  await press('Retry')
  await sees('25-48 / 1000')

  const search = document.querySelector('input[type=search]') as HTMLInputElement
  await fill(search, '  áo thun 99 ')
  await sees('25-48 / 1000') // only once it is sent
  await act(async () => search.form?.requestSubmit())
  await sees('Áo thun 99')
  await sees('Commission 12,5%')
  // The total has to shrink with the search, which shows that the matches have replaced the full
  // list.
  expect(document.querySelector('[data-slot=screen]')?.textContent).not.toContain('/ 1000')
})
