/*
 * Tests the tip's dialog and its hook together through a small screen with a button for opening it
 * by hand. One test goes through three rounds in order, each setting localStorage first and then
 * making the tip due.
 */
import { act, useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { dayKeyOf } from '../../../common/tiktok'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { SafeUploadTipDialog } from './SafeUploadTipDialog'
import { useSafeUploadTip } from './useSafeUploadTip'

await i18n.changeLanguage('en')

beforeEach(() => localStorage.clear())

/**
 * Screen puts its own setter here on every render, so the test can make the tip due from outside
 * the component.
 */
let makeDue = () => {}

function Screen() {
  const [isDue, setDue] = useState(false)
  makeDue = () => setDue(true)
  const tip = useSafeUploadTip(isDue)
  return (
    <>
      <button type="button" onClick={tip.handleManualOpen}>
        Tip
      </button>
      <SafeUploadTipDialog tip={tip} />
    </>
  )
}

const dialog = () => document.querySelector('[role=dialog]')
const box = () => dialog()?.querySelector<HTMLElement>('input')

const KEY = 'quorvane:safe-upload-tip-dismissed'

test('the tip opens by itself once a day, unless the user wants no more of it', async () => {
  const today = dayKeyOf(new Date())
  localStorage.setItem(KEY, today)
  await render(<Screen />)
  await act(async () => makeDue())
  expect(dialog()).toBeNull()

  localStorage.clear()
  await render(<Screen />)
  await act(async () => makeDue())
  await act(async () => box()?.click())
  await press('Got it')
  await expect.poll(dialog).toBeNull()
  expect(localStorage.getItem(KEY)).toBe(today)

  // The storage is empty again, yet the tip must stay shut, because it has already opened by
  // itself in the round before.
  localStorage.clear()
  await render(<Screen />)
  await act(async () => makeDue())
  expect(dialog()).toBeNull()
  await press('Tip')
  expect(dialog()?.textContent).toContain('Week 1')
  expect(box()).toBeFalsy()
})
