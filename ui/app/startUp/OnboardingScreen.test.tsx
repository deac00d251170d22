import { QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import '../../gallery/fakeHost'
import { queryClient } from '../../client/queryClient'
import { SampleWindow } from '../../gallery/SampleWindow'
import { ThemeProvider } from '../../kit/theme'
import { render } from '../../testing/render'

test('the greeting speaks the chosen language at once, and comes only once', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const log = vi.spyOn(console, 'info').mockReturnValue()
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  const page = await render(
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <SampleWindow state={{ onboarding: 'idle' }} />
      </ThemeProvider>
    </QueryClientProvider>,
  )
  const title = () => page.querySelector('h1')?.textContent
  // As in a browser, without `act`: what the application draws by itself is lost when it comes at the
  // moment when an `act` ends.
  const press = async (text: string) => {
    const find = () =>
      Array.from(page.querySelectorAll('button')).find(({ textContent }) => textContent === text)
    await expect.poll(find).toBeDefined()
    find()?.click()
  }
  await expect.poll(title).toBe('Chào mừng đến với Quorvane')
  await press('English')
  await expect.poll(title).toBe('Welcome to Quorvane')
  expect(localStorage.getItem('quorvane:language')).toBe('en')

  await press('Next')
  await expect.poll(() => document.activeElement?.tagName).toBe('H1')
  await press('Dark')
  await expect.poll(() => document.documentElement.className).toBe('dark')
  await press('Get Started')
  expect(localStorage.getItem('quorvane:onboarding-complete')).toBe('true')
  // What is drawn then, the test of the first start sees in a browser.
  const isSessionChecked = expect.stringContaining('checkSession: ok')
  await expect.poll(() => log.mock.calls.flat()).toContainEqual(isSessionChecked)
})
