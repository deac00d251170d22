/*
 * Turns through a list with keys and with the pager, and checks the title shown and where the
 * focus is.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { i18n } from '../i18n/i18n'
import { press } from '../testing/press'
import { render } from '../testing/render'
import { MediaPreviewDialog } from './MediaPreviewDialog'

await i18n.changeLanguage('en')
vi.stubGlobal('api', { mediaUrl: (path: string) => path, on: () => () => {} })

/**
 * The second `two` has the same path and must count once. If it stayed, the first ArrowRight would
 * lead from `two` to `two` and not to `three`.
 */
const files = ['one', 'two', 'two', 'three'].map((name) => ({ name, path: `/${name}.mp4` }))
const [, two = null] = files
const title = () => document.querySelector('[data-slot=dialog-title]')?.textContent
const popup = () => document.querySelector<HTMLElement>('[data-slot=dialog-popup]')

async function type(key: string, on: Element | null | undefined) {
  // React listens at the root, so the event has to bubble to reach the dialog's handler.
  const typed = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  await act(async () => on?.dispatchEvent(typed))
  return title()
}

test('the arrows turn to the other videos of a list, but for those of the player', async () => {
  await render(<MediaPreviewDialog file={two} files={files} onClose={() => {}} />)
  expect(document.activeElement).toBe(popup())
  expect(await type('ArrowRight', popup())).toBe('three')
  expect(await type('ArrowRight', popup())).toBe('three')
  expect(await type('ArrowLeft', popup())).toBe('two')
  // Sent from the player, the key is left to it, so the title stays.
  expect(await type('ArrowLeft', popup()?.querySelector('video'))).toBe('two')
  await press('Previous')
  expect(title()).toBe('one')
  // On the first film the pager's Previous is switched off, so the focus has to move to the popup.
  expect(document.activeElement).toBe(popup())
})
