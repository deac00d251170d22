/*
 * Checks that the text beside the slider and the one for screen readers are the same, with a
 * percentage and with a unit.
 */
import { expect, test } from 'vitest'
import { i18n } from '../../i18n/i18n'
import { render } from '../../testing/render'
import { SliderField } from './SliderField'

test.each([
  ['300%', { value: 3, format: { style: 'percent' } }],
  ['1,5×', { value: 1.5, unit: '×' }],
] as const)('who can not see that it says "%s" hears it', async (shown, props) => {
  // Set before rendering; it brings the comma in "1,5×".
  await i18n.changeLanguage('vi')
  const field = await render(<SliderField label="Zoom" max={4} onChange={() => {}} {...props} />)
  expect(field.textContent).toBe(`Zoom${shown}`)
  expect(field.querySelector('input')?.getAttribute('aria-valuetext')).toBe(shown)
})
