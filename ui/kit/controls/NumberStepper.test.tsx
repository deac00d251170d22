/*
 * Drives the stepper through its input as a user would, and looks at what reaches onChange: steps
 * by key, an emptied field, and numbers typed in two languages.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { i18n } from '../../i18n/i18n'
import { fill, render } from '../../testing/render'
import { NumberStepper } from './NumberStepper'

test('steps up to its limit, and an emptied field changes nothing', async () => {
  const onChange = vi.fn()
  const shown = await render(
    <NumberStepper value={2} max={3} onChange={onChange} aria-label="Seconds" />,
  )
  const input = shown.querySelector('input') as HTMLInputElement
  // It has to bubble, since React listens at the root and not at the input.
  const press = (key: string) =>
    act(async () => void input.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true })))
  await act(async () => input.focus())
  expect([input.selectionStart, input.selectionEnd]).toEqual([0, 1]) // typing replaces it
  await press('ArrowUp')
  expect(onChange.mock.calls).toEqual([[3]])

  // Clearing gives null, which the stepper keeps to itself, so the one call from the arrow key
  // stays the only one.
  await fill(input, '')
  await act(async () => input.blur())
  expect(onChange).toHaveBeenCalledTimes(1)
})

// A comma is the decimal mark in Vietnamese but parts the thousands in English.
test.each([
  ['vi', '1,5', 1.5],
  ['vi', '1.5', 1.5],
  ['en', '1.5', 1.5],
  ['en', '1,500', 1500],
])('reads numbers as the language writes them: in %s, %s is %d', async (language, text, value) => {
  await i18n.changeLanguage(language)
  const onChange = vi.fn()
  const shown = await render(<NumberStepper value={3} onChange={onChange} aria-label="Seconds" />)
  await fill(shown.querySelector('input') as HTMLInputElement, text)
  expect(onChange.mock.lastCall).toEqual([value])
})
