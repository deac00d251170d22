/*
 * Plays through one editing session in a single field, where each step relies on the state the
 * last one left.
 */
import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fill, render } from '../../../../testing/render'
import { PixelField } from './PixelField'

test('a typed size counts on Enter, and Escape brings back the old one without closing the editor', async () => {
  const [onCommit, close] = [vi.fn(), vi.fn()]
  const shown = await render(
    <PixelField label="Width" value={800} max={900} disabled={false} onCommit={onCommit} />,
  )
  // Stands for the editor, which a key press reaches only if the field lets it bubble up to the
  // window.
  addEventListener('keydown', close)
  onTestFinished(() => removeEventListener('keydown', close))
  const field = shown.querySelector('[aria-label=Width]') as HTMLInputElement
  const press = (key: string) =>
    act(async () => field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true })))
  await act(async () => field.focus())
  await fill(field, '600')
  await press('Escape')
  expect([field.value, onCommit.mock.calls, close.mock.calls]).toEqual(['800', [], []])
  await fill(field, '600')
  // Enter commits by way of a blur, so the focus checked next has to have been given back.
  await press('Enter')
  expect(onCommit.mock.calls).toEqual([[600]])
  expect(document.activeElement).toBe(field)
  // Nothing is typed since the commit, so this Escape passes through to the window.
  await press('Escape')
  expect(close).toHaveBeenCalledOnce()
})
