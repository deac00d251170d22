/*
 * Checks the theme provider by its traces: the `dark` class on the root element, the stored choice
 * and the cover that fades. The tests that draw a provider first replace `matchMedia` with a
 * preference they control, as the provider asks it when it mounts.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { renderHook } from '../testing/render'
import { type Theme, ThemeProvider, useTheme } from './theme'

/** An operating system whose preference can change. */
function systemTheme(dark: boolean) {
  // One object answers every query, so the listener of the provider and a later look at `matches`
  // meet the same state.
  const preference = Object.assign(new EventTarget(), { matches: dark })
  vi.stubGlobal('matchMedia', () => preference)
  return (nowDark: boolean) => {
    preference.matches = nowDark
    preference.dispatchEvent(new Event('change'))
  }
}

const isDark = () => document.documentElement.classList.contains('dark')

test('follows the system until the user chooses', async () => {
  const switchSystem = systemTheme(true)
  const provided = await renderHook(useTheme, ThemeProvider)
  const choose = (theme: Theme) => act(async () => provided.current.setTheme(theme))
  // Following the system stores nothing.
  expect([isDark(), localStorage.getItem('quorvane-theme')]).toEqual([true, null])
  switchSystem(false)
  expect(isDark()).toBe(false)

  await choose('dark')
  // The preference is light already. The event alone would take the class away if the provider
  // still listened.
  switchSystem(false)
  expect([isDark(), localStorage.getItem('quorvane-theme')]).toEqual([true, 'dark'])

  await choose('system')
  expect(isDark()).toBe(false)
})

test('a damaged choice counts as none', async () => {
  systemTheme(true)
  localStorage.setItem('quorvane-theme', '{}')
  expect((await renderHook(useTheme, ThemeProvider)).current.theme).toBe('system')
  expect(isDark()).toBe(true)
})

test('a chosen theme is in force when its readers are drawn', async () => {
  systemTheme(false)
  // Reads the class while drawing, which is before effects run: setting it only in the effect
  // would give the old value here.
  const drawn = await renderHook(() => ({ ...useTheme(), isDark: isDark() }), ThemeProvider)
  await act(async () => drawn.current.setTheme('dark'))
  expect(drawn.current.isDark).toBe(true)
  await act(async () => drawn.current.setTheme('light'))
  expect(drawn.current.isDark).toBe(false)
})

test('without a provider nothing changes', async () => {
  const theme = await renderHook(useTheme)
  theme.current.setTheme('dark')
  expect(theme.current.theme).toBe('system')
})

test('switching shows the old background fading away, unless the user wants no motion', async () => {
  systemTheme(false)
  document.body.style.backgroundColor = 'rgb(1, 2, 3)'
  // The mocked animation never ends by itself, so a cover stays until the test calls the
  // `onfinish` that was put on the result.
  const animate = vi
    .spyOn(HTMLElement.prototype, 'animate')
    .mockImplementation(() => ({}) as Animation)
  const provided = await renderHook(useTheme, ThemeProvider)
  const covers = () => document.querySelectorAll('body > div[style*="rgb(1, 2, 3)"]').length

  await act(async () => provided.current.switchTheme('dark'))
  expect([isDark(), covers()]).toEqual([true, 1])
  for (const fading of animate.mock.results) fading.value.onfinish()
  expect(covers()).toBe(0)

  systemTheme(true) // answers every question with yes, also the one for less motion
  await act(async () => provided.current.switchTheme('light'))
  // Nothing calls `onfinish` here, so a cover would still be found if one had been laid.
  expect([isDark(), covers()]).toEqual([false, 0])
})
