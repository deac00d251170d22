/*
 * Runs the sign-in screen inside the sample window, with requests, sockets and opened windows
 * replaced, and checks what people read and what is sent. Each test picks the state and context in
 * which the machine begins, so no test has to click its way there.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { beforeEach, expect, test, vi } from 'vitest'
import '../../gallery/fakeHost'
import { queryClient } from '../../client/queryClient'
import { SampleWindow, type SampleWindowProps } from '../../gallery/SampleWindow'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { signIn } from '../../testing/signIn'

await i18n.changeLanguage('en')

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
})

/**
 * Never sends an event, so a sign-in that listens to it stays waiting for as long as the test
 * runs.
 */
class SilentSocket extends EventTarget {
  close() {}
}

const open = (props: SampleWindowProps) =>
  render(
    <QueryClientProvider client={queryClient}>
      <SampleWindow {...props} />
    </QueryClientProvider>,
  )

test('who can not be signed in reads why, and can try again', async () => {
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')))
  const page = await open({ state: { login: 'idle' } })
  await press('Sign in with Google')
  await expect
    .poll(() => page.querySelector('[role=alert]')?.textContent)
    .toMatch(/reach the server/)

  // Now the server answers, but with an error, which has to lead to another text than a failed
  // connection.
  vi.stubGlobal('fetch', async () => new Response('', { status: 500 }))
  await press('Sign in with Apple')
  await expect.poll(() => page.querySelector('[role=alert]')?.textContent).toBe('Could not sign in')
})

test('the screen stays as it was while it gives way to the next', async () => {
  await signIn()
  const page = await open({
    state: { login: 'idle' },
    context: { loginProblem: 'unreachable', canRetrySession: true },
  })
  // Held from before the press, so that the last check looks at this very element even if another
  // screen has been drawn by then.
  const screen = page.querySelector('main')
  await press('Retry')
  await expect.poll(() => fetch).toHaveBeenCalled()
  expect(screen?.querySelector('[role=alert]')).not.toBeNull()
})

test('a new attempt withdraws the old code and asks the same provider', async () => {
  const asked: string[] = []
  vi.stubGlobal('fetch', async (url: string, { body = '' }: RequestInit = {}) => {
    asked.push(`${url} ${body}`)
    return Response.json({
      code: 'new',
      userCode: 'ABC123',
      verificationUrl: 'http://service/device',
    })
  })
  vi.stubGlobal('WebSocket', SilentSocket)
  const openUrl = vi.spyOn(window, 'open').mockReturnValue(null)
  // The old code differs from the one the service gives out, which tells a renewed card from one
  // left standing.
  const deviceLogin = { code: 'old', userCode: 'K7M2QX', verificationUrl: '', manualUrl: '' }
  const page = await open({
    state: { login: { deviceFlow: { polling: 'retryAvailable' } } },
    context: { loginMethod: 'apple', deviceLogin },
  })
  expect(page.querySelector('output')?.textContent).toBe('K7M-2QX')

  await press('Try signing in again')
  await expect.poll(() => page.querySelector('output')?.textContent).toBe('ABC-123')
  // The first request must be the withdrawal, with the old code in it.
  expect(asked[0]).toMatch(/device.cancel {"code":"old"}$/)
  // The provider comes from the login method in the context. With Google, the fallback, in its
  // place this would fail.
  expect(openUrl.mock.lastCall?.[0]).toBe('http://service/device?provider=apple')
})
