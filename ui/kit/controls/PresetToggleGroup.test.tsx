/*
 * Presses the chosen preset first and another one afterwards, with a parent that never changes the
 * value.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '../../testing/render'
import { PresetToggleGroup } from './PresetToggleGroup'

test('hands on the value of another preset, and keeps the chosen one pressed', async () => {
  const onSelect = vi.fn()
  const presets = [
    { value: 1, label: 'Tight' },
    { value: 2, label: 'Normal' },
  ]
  const shown = await render(<PresetToggleGroup value={2} presets={presets} onSelect={onSelect} />)
  const [tight, normal] = shown.querySelectorAll('button')

  await act(async () => normal?.click())
  expect(onSelect).not.toHaveBeenCalled()
  expect(normal?.getAttribute('aria-pressed')).toBe('true')

  // The value arrives as the number 1 of the preset, not as the string that its button carries.
  await act(async () => tight?.click())
  expect(onSelect.mock.calls).toEqual([[1]])
})
