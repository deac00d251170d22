/*
 * Renders the flags provider around a component that prints the context as JSON, and compares that
 * text with what the service answered. Every case but the first replaces the next answer, and
 * expects an empty object and one call of console.error.
 */
import { useContext } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '../testing/render'
import { signIn } from '../testing/signIn'
import { FeatureFlagsContext, FeatureFlagsProvider } from './featureFlags'

const Flags = () => JSON.stringify(useContext(FeatureFlagsContext))

test.each([
  ['the flags of the service', undefined, '{"a":1}', 0],
  ['none after a refusal', async () => new Response('', { status: 500 }), '{}', 1],
  ['none while offline', () => Promise.reject(new TypeError('offline')), '{}', 1],
  ['none when the answer has none', async () => Response.json({}), '{}', 1],
])('the screens see %s', async (_, answer, shown, logged) => {
  const log = vi.spyOn(console, 'error').mockReset().mockReturnValue()
  const { answerNext } = await signIn({ featureFlags: { a: 1 } })
  // Must come before rendering, since the provider asks as soon as it is mounted.
  if (answer) answerNext('/server/feature-flags', answer)
  const screen = await render(
    <FeatureFlagsProvider>
      <Flags />
    </FeatureFlagsProvider>,
  )
  expect(screen.textContent).toBe(shown)
  expect(log).toHaveBeenCalledTimes(logged)
})
