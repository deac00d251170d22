import { QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import '../../gallery/fakeHost'
import { SampleWindow } from '../../gallery/SampleWindow'
import { ThemeProvider } from '../../kit/theme'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { queryClient } from '../queryClient'

test('the greeting speaks the chosen language at once, and comes only once', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  const page = await render(
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <SampleWindow state={{ onboarding: 'idle' }} />
      </ThemeProvider>
    </QueryClientProvider>,
  )
  const title = () => page.querySelector('h1')?.textContent
  expect(title()).toBe('Chào mừng đến với Quorvane')
  await press('English')
  await expect.poll(title).toBe('Welcome to Quorvane')
  expect(localStorage.getItem('quorvane:language')).toBe('en')

  await press('Next')
  expect(document.activeElement?.tagName).toBe('H1')
  await press('Dark')
  expect(document.documentElement.className).toBe('dark')
  // Not within `act`, which loses what is drawn at the moment when it ends.
  Array.from(page.querySelectorAll('button')).at(-1)?.click()
  expect(localStorage.getItem('quorvane:onboarding-complete')).toBe('true')
  await expect.poll(title).toBe('Overview')
})
