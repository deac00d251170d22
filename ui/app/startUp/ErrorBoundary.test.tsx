/*
 * Checks that a child which throws while being drawn is replaced by its message and a button that
 * reloads, that the failure is logged, and that the splash is gone.
 */
import { expect, test, vi } from 'vitest'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { ErrorBoundary } from './ErrorBoundary'

function Broken(): never {
  throw new Error('no list')
}

test('a screen that can not be drawn gives way to what happened, also during the start', async () => {
  await i18n.changeLanguage('en')
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  // Stands for an animation that is over already, so waiting for its end takes no time.
  const fading = { finished: Promise.resolve() } as unknown as Animation
  vi.spyOn(HTMLElement.prototype, 'animate').mockReturnValue(fading)
  const splash = document.createElement('div')
  splash.id = 'splash'
  document.body.append(splash)
  const page = await render(
    <ErrorBoundary>
      <Broken />
    </ErrorBoundary>,
  )
  expect(page.textContent).toBe('Something went wrongno listReload app')
  // The component stack follows the message, hence the name of the broken component.
  expect(log.mock.lastCall?.[0]).toMatch(/^\[ErrorBoundary\] no list\s+at Broken/)
  await expect.poll(() => splash.isConnected).toBe(false)
  await press('Reload app')
  expect(reload).toHaveBeenCalledOnce()
})
