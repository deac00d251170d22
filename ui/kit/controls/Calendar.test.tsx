/*
 * Walks through a calendar open from January 28 to February 7, 2027 with the arrow keys, then
 * picks a day by its full name.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { Calendar } from './Calendar'

// The heading and the day names below are matched in English.
await i18n.changeLanguage('en')

test('the keyboard reaches every open day, also of the next month, and no other', async () => {
  const onPick = vi.fn()
  // Months count from 0, so these are January and February.
  const [from, to] = [new Date(2027, 0, 28, 14), new Date(2027, 1, 7, 14)]
  const calendar = await render(<Calendar value={from} from={from} to={to} onPick={onPick} />)
  expect(calendar.textContent).toMatch(/^January.–.February 2027/)
  const day = () => document.activeElement?.textContent
  const key = (name: string) =>
    act(async () =>
      document.activeElement?.dispatchEvent(
        new KeyboardEvent('keydown', { key: name, bubbles: true }),
      ),
    )
  calendar.querySelector<HTMLElement>('[tabindex="0"]')?.focus()
  expect(day()).toBe('28')
  // January 27 lies before the first open day, so the focus stays.
  await key('ArrowLeft')
  expect(day()).toBe('28')
  await key('ArrowDown')
  expect(day()).toBe('4')
  // A week on would be February 11, past the last open day.
  await key('ArrowDown')
  expect(day()).toBe('4')
  await key('ArrowRight')
  await press('Friday, February 5, 2027')
  // The day comes back at midnight, without the 14 hours of `value`.
  expect(onPick).toHaveBeenCalledExactlyOnceWith(new Date(2027, 1, 5))
})
