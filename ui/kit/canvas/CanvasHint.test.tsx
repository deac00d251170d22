/*
 * Presses the hint's button and checks that the hint goes, the subscriber hears of it once and the
 * mark is stored.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import '../../i18n/i18n'
import { render } from '../../testing/render'
import { CanvasHint } from './CanvasHint'
import { subscribeCanvasGuideSeen } from './canvasGuideSeen'

const hint = () => document.querySelector('[role=note]')

test('how to look around is told until the user says that they know', async () => {
  const dismissed = vi.fn()
  subscribeCanvasGuideSeen(dismissed)
  await render(<CanvasHint />)
  // Without a hint nothing is clicked, and the subscriber's check below fails.
  await act(async () => hint()?.querySelector('button')?.click())
  expect(hint()).toBeNull()
  expect(dismissed).toHaveBeenCalledOnce()
  expect(localStorage.getItem('quorvane:canvas-guide-seen-v2')).toBe('1')
})
