import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { i18n } from '../../i18n/i18n'
import { render } from '../../testing/render'
import { WindowControls } from './WindowControls'

test('the window is offered to be restored once the host says that it is maximized', async () => {
  await i18n.changeLanguage('en')
  let isMaximized = false
  let onResized = () => {}
  vi.stubGlobal('api', {
    win: {
      isMaximized: async () => isMaximized,
      onResized: (handler: () => void) => {
        // Kept so that the test can report a resize itself.
        onResized = handler
        return () => {}
      },
    },
  })
  const controls = await render(<WindowControls />)
  // The second of the three buttons, between minimize and close.
  const label = () => controls.querySelectorAll('button')[1]?.getAttribute('aria-label')
  expect(label()).toBe('Maximize')
  isMaximized = true
  await act(async () => onResized())
  expect(label()).toBe('Restore')
})
