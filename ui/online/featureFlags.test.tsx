import { act, useContext } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { FeatureFlagsContext, FeatureFlagsProvider } from './featureFlags'

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)

const Flags = () => JSON.stringify(useContext(FeatureFlagsContext))

test.each([
  ['the flags of the answer', async () => Response.json({ flags: { a: 1 } }), '{"a":1}', 0],
  ['none after a refusal', async () => new Response('', { status: 500 }), '{}', 1],
  ['none while offline', () => Promise.reject(new TypeError('offline')), '{}', 1],
  ['none when the answer has none', async () => Response.json({}), '{}', 1],
])('the screens see %s', async (_, answer, shown, logged) => {
  const log = vi.spyOn(console, 'error').mockReset().mockReturnValue()
  vi.stubGlobal('fetch', answer)
  const container = document.createElement('div')
  const root = createRoot(container)
  await act(async () =>
    root.render(
      <FeatureFlagsProvider>
        <Flags />
      </FeatureFlagsProvider>,
    ),
  )
  expect(container.textContent).toBe(shown)
  expect(log).toHaveBeenCalledTimes(logged)
  act(() => root.unmount())
})
