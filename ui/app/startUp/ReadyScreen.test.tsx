/*
 * Follows one person through a whole session: signing in by a retry, being refused by the server
 * while work is running, staying, and being signed out once the work is done. The guard that asks
 * before work is lost is drawn beside the window, because the question comes from there.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { createAtom } from '@xstate/store-react'
import { expect, onTestFinished, test, vi } from 'vitest'
import '../../gallery/fakeHost'
import { queryClient } from '../../client/queryClient'
import { SampleWindow } from '../../gallery/SampleWindow'
import { i18n } from '../../i18n/i18n'
import { fetchService } from '../../online/serviceRequest'
import { LeaveGuard } from '../../project/LeaveGuard'
import { keepWorking, type ProjectWork, startWork } from '../../project/work'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { signIn } from '../../testing/signIn'

await i18n.changeLanguage('en')
for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()

/**
 * Both values are needed for the Retry button, with which the test gets past the sign-in screen.
 */
const beforeRetry = { loginProblem: 'unreachable', canRetrySession: true } as const

const text = () => document.body.textContent

/** A project whose work would be lost. */
async function workOnSomething() {
  // It may name the constant declared below, since the function runs only later, when the work is
  // started.
  const work: ProjectWork = { lossKey: 'leaveGuard.message', start: async () => running }
  const running = { phase: createAtom<'busy' | 'idle'>('busy'), stop() {} }
  const project = { id: 'p1', dir: '/p1' }
  onTestFinished(keepWorking(await startWork([work], project), () => {}))
  // Handed back so that the test can end the work by setting its phase.
  return running
}

test('whose session has ended is told so, and may let their work finish first', async () => {
  const { answerNext } = await signIn()
  const { phase } = await workOnSomething()
  await render(
    <QueryClientProvider client={queryClient}>
      <SampleWindow state={{ login: 'idle' }} context={beforeRetry} />
      <LeaveGuard />
    </QueryClientProvider>,
  )
  await expect.poll(text).toContain('Hello')
  await press('Retry')
  await expect.poll(text).toContain('Recent projects')

  // A function, so that each answer is a new response. The session check is refused as well, or
  // the first refusal would not mean that the session has ended.
  const refusal = () => new Response(null, { status: 401 })
  answerNext('/server/voice/credits', refusal)
  answerNext('/server/auth/get-session', refusal)
  await fetchService('/server/voice/credits')
  await expect.poll(text).toContain('Video generation in progress will be cancelled')
  await press('Stay')
  await fetchService('/server/voice/credits')
  await expect.poll(text).not.toContain('You were signed out')

  // With nothing left to lose, the next refusal signs the person out without a question.
  phase.set('idle')
  await fetchService('/server/voice/credits')
  await expect.poll(text).toContain('You were signed out. Sign in again to continue.')
  await expect.poll(text).toContain('Welcome back')
})
