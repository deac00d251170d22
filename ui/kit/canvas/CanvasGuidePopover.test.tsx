/*
 * Drives the rendered help through an Escape press, a click on the page and a click on the popup's
 * first button, comparing the popup, the subscriber and localStorage along the way. A second
 * render then starts from the stored mark and the state that the first one left behind.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import '../../i18n/i18n'
import { render } from '../../testing/render'
import { CanvasGuidePopover } from './CanvasGuidePopover'
import { subscribeCanvasGuideSeen } from './canvasGuideSeen'

const guide = () => document.querySelector('[data-slot=popover-popup]')

test('the help opens by itself until it was closed with its button', async () => {
  const dismissed = vi.fn()
  subscribeCanvasGuideSeen(dismissed)
  await render(<CanvasGuidePopover />)
  await act(async () => {
    // It has to bubble, since it is dispatched at the focused element and handlers may sit further
    // up.
    const press = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })
    document.activeElement?.dispatchEvent(press)
    document.body.click()
  })
  expect(guide()).not.toBeNull()
  expect(dismissed).not.toHaveBeenCalled()

  await act(async () => guide()?.querySelector('button')?.click())
  expect(guide()).toBeNull()
  expect(dismissed).toHaveBeenCalledOnce()
  expect(localStorage.getItem('quorvane:canvas-guide-seen-v2')).toBe('1')

  await render(<CanvasGuidePopover />)
  expect(guide()).toBeNull()
})
