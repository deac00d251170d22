/*
 * Follows the introduction from its first showing to its reopening by hand. The steps depend on
 * each other: the canvas guide has to be seen first, then the slides are walked through to the
 * last one, which closes the dialog and leaves a mark in storage.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { markCanvasGuideSeen } from '../../../kit/canvas/canvasGuideSeen'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { SampleVoices } from '../gallery/SampleVoices'
import { VoiceBatchIntroDialog } from './VoiceBatchIntroDialog'

await i18n.changeLanguage('en')

/**
 * Undefined while no dialog is in the document, which is how the test tells that it is closed.
 */
const title = () => document.querySelector('[data-slot=dialog-title]')?.textContent

test('the introduction opens by itself once, after the help of the canvas', async () => {
  const onTry = vi.fn()
  await render(
    <SampleVoices>
      <VoiceBatchIntroDialog onTry={onTry} />
    </SampleVoices>,
  )
  expect(title()).toBeUndefined()
  await act(async () => markCanvasGuideSeen())
  expect(title()).toBe('Create many voices at once')

  // Neither Escape nor a click on the backdrop may close the introduction; the slides that follow
  // would fail if one did.
  await act(async () => {
    const leave = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })
    document.activeElement?.dispatchEvent(leave)
    document.querySelector<HTMLElement>('[data-slot=dialog-backdrop]')?.click()
  })
  // Three presses lead from the first slide to the fourth, which is the last.
  for (let slide = 0; slide < 3; slide++) await press('Next')
  expect(title()).toBe('One button puts them in place')
  expect(onTry).not.toHaveBeenCalled()
  await press('Try it')
  expect(onTry).toHaveBeenCalledOnce()
  // Closing may take a moment, so the title is asked for until it is gone.
  await expect.poll(title).toBeUndefined()
  expect(localStorage.getItem('quorvane:voice-batch-intro-seen')).toBe('1')

  // The button opens it again although it has been seen, and at the first slide.
  await press('How to use')
  expect(title()).toBe('Create many voices at once')
})
