/*
 * Tests the settings screen as a whole, with the desktop api replaced by a stub. LeaveGuard is
 * rendered beside the screen, so that the question asked before quitting can be answered.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { LeaveGuard } from '../../../project/LeaveGuard'
import { render } from '../../../testing/render'
import { SettingsScreen } from './SettingsScreen'

const quit = vi.fn(async () => {})
// Stubbed before the first render, because the components read the api from the global scope.
vi.stubGlobal('api', { getVersion: async () => '1.7.2', quit })

/**
 * Takes the last match in document order when several buttons or radios carry the same text. If
 * none matches, press does nothing, and the expectation after it fails instead.
 */
const find = (text: string) =>
  Array.from(document.querySelectorAll<HTMLElement>('button, [role=radio]')).findLast(
    (element) => element.textContent === text,
  )
const press = (text: string) => act(async () => find(text)?.click())

beforeEach(async () => {
  // The first test switches to English, so Vietnamese is set again each time; otherwise the labels
  // in the second test would not be found.
  await i18n.changeLanguage('vi')
  await render(
    <QueryClientProvider client={new QueryClient()}>
      <SettingsScreen />
      <LeaveGuard />
    </QueryClientProvider>,
  )
})

test('the chosen language is in force at once, and after a restart', async () => {
  await press('English')
  expect(document.querySelector('h1')?.textContent).toBe('Settings')
  expect(find('English')?.getAttribute('aria-checked')).toBe('true')
  expect(localStorage.getItem('quorvane:language')).toBe('en')
})

test('quits only after a second question', async () => {
  await press('Thoát ứng dụng')
  await press('Huỷ')
  // The first round cancels and must leave the application running. The second confirms, so
  // exactly one call is expected in all.
  expect(quit).not.toHaveBeenCalled()
  await press('Thoát ứng dụng')
  await press('Thoát')
  expect(quit).toHaveBeenCalledOnce()
})
