/*
 * Runs the application's state machine without any screens, against a stubbed host, a stubbed
 * fetch and session checks that each test supplies. Tests either start from the beginning and
 * follow the states passed through, or start from a prepared snapshot to reach a late state
 * directly. The answers of the host are made anew before each test, and a test changes them before
 * it starts the machine.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createActor, fromPromise, type SnapshotFrom, waitFor } from 'xstate'
import { queryClient } from '../client/queryClient'
import type { SessionUser } from '../online/account'
import type { DeviceLogin, SignInMethod } from '../online/deviceSignIn'
import { fetchService, UnreachableError } from '../online/serviceRequest'
import { appSnapshot } from '../testing/appSnapshot'
import { appMachine, ONBOARDING_COMPLETE_KEY } from './appMachine'

type State = SnapshotFrom<typeof appMachine>

const user: SessionUser = { id: 'u1', name: 'Lan', email: '', image: null, createdAt: null }

/** What the host answers; a function that throws makes the request fail. */
let answers: Record<string, () => unknown>
beforeEach(() => {
  // Has to come before a machine is created, because its first context already reads the stored
  // onboarding mark.
  localStorage.clear()
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  answers = {
    check_ffmpeg: () => ({ available: true }),
    init_storage: () => '/data',
    'assets:check': () => ({ ready: true, missing: [] }),
  }
  vi.stubGlobal('fetch', async () => new Response())
  vi.stubGlobal('api', {
    // A channel without an entry answers undefined, which is enough for the migration and the
    // asset download to succeed. As the function is async, an answer that throws becomes a
    // rejected promise.
    invoke: async (channel: string) => answers[channel]?.(),
    on: () => () => {},
    path: { sep: '/', join: (...parts: string[]) => parts.join('/') },
    fs: { exists: async () => false },
  })
})

/** Runs until the user has something to do. */
function run(checkSession: () => Promise<typeof user>, snapshot?: State) {
  const actors = { checkSession: fromPromise(checkSession) }
  const app = createActor(appMachine.provide({ actors }), { snapshot }).start()
  const seen = new Set<string>()
  // A nested state counts under its outermost name: { ready: 'trusted' } is noted as "ready". The
  // set keeps the order of first visits and drops repeats.
  const note = ({ value }: State) =>
    seen.add(typeof value === 'string' ? value : (Object.keys(value)[0] ?? ''))
  app.subscribe(note)
  return { app, seen }
}

const signedIn = async () => user

test.each<[string, { missing?: boolean; ffmpeg: boolean[]; greeted?: boolean }, string[]]>([
  ['everything is there', { ffmpeg: [true], greeted: true }, ['checkingAuth', 'ready']],
  ['it is the first start', { ffmpeg: [true] }, ['onboarding']],
  [
    'FFmpeg comes with the missing assets',
    { missing: true, ffmpeg: [false, true], greeted: true },
    ['downloadingAssets', 'reprobingFfmpeg', 'checkingAuth', 'ready'],
  ],
  [
    'FFmpeg is still missing after the download',
    { missing: true, ffmpeg: [false, false] },
    ['downloadingAssets', 'reprobingFfmpeg', 'error'],
  ],
  ['only FFmpeg is missing', { ffmpeg: [false], greeted: true }, ['error']],
])('starts when %s', async (_, { missing, ffmpeg, greeted }, states) => {
  localStorage.setItem(ONBOARDING_COMPLETE_KEY, String(greeted))
  // Each probe takes the next value: with [false, true] the probe at the start fails and the one
  // after the download succeeds.
  answers.check_ffmpeg = () => ({ available: ffmpeg.shift() })
  answers['assets:check'] = () => {
    // A check that fails is treated like missing assets, so this leads to the download as well.
    if (missing) throw new Error('The asset folder can not be read.')
    return { ready: true, missing: [] }
  }
  const { seen } = run(signedIn)
  await expect.poll(() => [...seen].at(-1)).toBe(states.at(-1))
  // afterAssets isn't in the lists because the machine leaves it within the same step, before
  // subscribers are told.
  expect([...seen].filter((state) => state !== 'initializing')).toEqual(states)
})

test('a service out of reach signs nobody out, and can be asked again', async () => {
  localStorage.setItem(ONBOARDING_COMPLETE_KEY, 'true')
  // The first call fails; later ones fall back to the signed-in user.
  const checkSession = vi.fn(signedIn).mockRejectedValueOnce(new UnreachableError('offline'))
  const { app } = run(checkSession)
  const { context } = await waitFor(app, (state) => state.matches('login'))
  expect(context).toMatchObject({ loginProblem: 'unreachable', canRetrySession: true })
  // Stands for data of an earlier user, which has to be gone once somebody is signed in.
  queryClient.setQueryData(['teams'], 'of whoever was signed in before')
  app.send({ type: 'RETRY_SESSION' })
  expect((await waitFor(app, (state) => state.matches('ready'))).context.user).toEqual(user)
  expect(queryClient.getQueryData(['teams'])).toBeUndefined()
})

const refuse = (error: Error) => async () => Promise.reject(error)

test.each([
  ['still knows the user', signedIn, { ready: 'trusted' }],
  ['is out of reach', refuse(new UnreachableError('offline')), { ready: 'trusted' }],
  ['has ended the session', refuse(new Error('401')), { ready: { ended: 'leaving' } }],
])('many refusals at once make one check; the service %s', async (_, answer, state) => {
  const checkSession = vi.fn(signedIn)
  const { app } = run(checkSession, appSnapshot({ canRetrySession: true }, { login: 'idle' }))
  // Enters ready by a real transition, which starts the listener for refusals. This is also the
  // first of the two session checks counted at the end.
  app.send({ type: 'RETRY_SESSION' })
  await waitFor(app, (now) => now.matches('ready'))

  vi.stubGlobal('fetch', async () => new Response(null, { status: 401 }))
  await fetchService('/server/device/check', { token: null }) // in nobody's name
  expect(app.getSnapshot().value).toEqual({ ready: 'trusted' })

  // Holds the second check open until decide is called, so that both refusals arrive while it is
  // still running.
  let decide = () => {}
  const decided = new Promise<void>((resolve) => {
    decide = resolve
  })
  checkSession.mockImplementation(() => decided.then(answer))
  await Promise.all(['teams/me', 'drive/items'].map((path) => fetchService(`/server/${path}`)))
  expect(app.getSnapshot().value).toEqual({ ready: 'doubted' })
  decide()
  await waitFor(app, (now) => !now.matches({ ready: 'doubted' }))
  expect(app.getSnapshot().value).toEqual(state)
  // One check for the sign-in and one for the two refusals together.
  expect(checkSession).toHaveBeenCalledTimes(2)
})

test('the retry for a missing FFmpeg downloads it', () => {
  const { app } = run(signedIn, appSnapshot({ ffmpegStatus: 'error' }, 'error'))
  app.send({ type: 'RETRY_FFMPEG' })
  expect(app.getSnapshot().value).toBe('downloadingAssets')
})

test('the wait for an approval goes on while a new attempt is offered', async () => {
  vi.useFakeTimers()
  let approve = () => {}
  const aborted = vi.fn()
  const login: DeviceLogin = { code: 'c0de', userCode: '', verificationUrl: '', manualUrl: '' }
  const actors = {
    checkSession: fromPromise(signedIn),
    deviceInitiate: fromPromise<DeviceLogin, { method: SignInMethod }>(async () => login),
    deviceWait: fromPromise<string, { code: string }>(({ signal }) => {
      // Tells whether the machine has stopped the wait, which would happen if offering a new
      // attempt left the polling state.
      signal.addEventListener('abort', aborted)
      return new Promise((resolve) => {
        approve = () => resolve('secret')
      })
    }),
  }
  const snapshot = appSnapshot({}, { login: 'idle' })
  const comeForward = vi.fn()
  const machine = appMachine.provide({ actors, actions: { comeForward } })
  const app = createActor(machine, { snapshot }).start()
  app.send({ type: 'START_LOGIN', method: 'apple' })
  // Exactly the delay after which a new attempt is offered. The async form also lets promises
  // settle, which the start of the sign-in needs before the wait can begin.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(app.getSnapshot().value).toEqual({ login: { deviceFlow: { polling: 'retryAvailable' } } })
  expect(aborted).not.toHaveBeenCalled()
  expect(comeForward).not.toHaveBeenCalled()
  approve()
  // No time has to pass; this lets the approval and then the session check settle.
  await vi.advanceTimersByTimeAsync(0)
  expect(app.getSnapshot().matches('ready')).toBe(true)
  expect(comeForward).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
