import { beforeEach, expect, test, vi } from 'vitest'
import { createActor, fromPromise, type SnapshotFrom, waitFor } from 'xstate'
import type { ProjectMeta } from '../../common/projects'
import type { SessionUser } from '../online/account'
import type { DeviceLogin, SignInMethod } from '../online/deviceSignIn'
import { UnreachableError } from '../online/serviceRequest'
import { appSnapshot } from '../testing/appSnapshot'
import { appMachine, ONBOARDING_COMPLETE_KEY } from './appMachine'
import { queryClient } from '../client/queryClient'

type State = SnapshotFrom<typeof appMachine>

const [clips, titles] = ['clips', 'titles'].map(
  (id): ProjectMeta => ({ id, name: `${id} today`, createdAt: 0, updatedAt: 0 }),
) as [ProjectMeta, ProjectMeta]
const user: SessionUser = { id: 'u1', name: 'Lan', email: '', image: null, createdAt: null }

/** What the host answers; a function that throws makes the request fail. */
let answers: Record<string, () => unknown>
beforeEach(() => {
  localStorage.clear()
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  answers = {
    check_ffmpeg: () => ({ available: true }),
    init_storage: () => '/data',
    'assets:check': () => ({ ready: true, missing: [] }),
    list_projects: () => [clips, titles],
    'tiktok:runtime_check': () => ({ ready: false }),
    get_project_dir: () => '/projects/clips',
  }
  vi.stubGlobal('fetch', async () => new Response())
  vi.stubGlobal('api', {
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
  answers.check_ffmpeg = () => ({ available: ffmpeg.shift() })
  answers['assets:check'] = () => {
    if (missing) throw new Error('The asset folder can not be read.')
    return { ready: true, missing: [] }
  }
  const { seen } = run(signedIn)
  await expect.poll(() => [...seen].at(-1)).toBe(states.at(-1))
  expect([...seen].filter((state) => state !== 'initializing')).toEqual(states)
})

test('a service out of reach signs nobody out, and can be asked again', async () => {
  localStorage.setItem(ONBOARDING_COMPLETE_KEY, 'true')
  const checkSession = vi.fn(signedIn).mockRejectedValueOnce(new UnreachableError('offline'))
  const { app } = run(checkSession)
  const { context } = await waitFor(app, (state) => state.matches('login'))
  expect(context).toMatchObject({ loginProblem: 'unreachable', canRetrySession: true })
  queryClient.setQueryData(['teams'], 'of whoever was signed in before')
  app.send({ type: 'RETRY_SESSION' })
  expect((await waitFor(app, (state) => state.matches('ready'))).context.user).toEqual(user)
  expect(queryClient.getQueryData(['teams'])).toBeUndefined()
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
      signal.addEventListener('abort', aborted)
      return new Promise((resolve) => {
        approve = () => resolve('secret')
      })
    }),
  }
  const snapshot = appSnapshot({}, { login: 'idle' })
  const app = createActor(appMachine.provide({ actors }), { snapshot }).start()
  app.send({ type: 'START_LOGIN', method: 'apple' })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(app.getSnapshot().value).toEqual({ login: { deviceFlow: { polling: 'retryAvailable' } } })
  expect(aborted).not.toHaveBeenCalled()
  approve()
  await vi.advanceTimersByTimeAsync(0)
  expect(app.getSnapshot().matches('ready')).toBe(true)
  vi.useRealTimers()
})

const open = ({ id, name }: ProjectMeta) =>
  ({ type: 'OPEN_PROJECT', projectId: id, projectName: name }) as const
const isOpen = (project: ProjectMeta) => (state: State) =>
  state.context.activeProjectId === project.id
const ready = () => run(signedIn, appSnapshot({ user, projectList: [clips, titles] })).app

test('one project is open at a time, and the last wish counts', async () => {
  const app = ready()
  app.send(open(clips))
  const first = (await waitFor(app, isOpen(clips))).context.activeProjectRef
  app.send(open(clips))
  app.send(open({ ...clips, id: 'gone' }))
  expect(app.getSnapshot().context.activeProjectRef).toBe(first)

  app.send(open(titles))
  const { context } = await waitFor(app, isOpen(titles))
  expect(first?.getSnapshot().status).toBe('stopped')
  expect(context.activeProjectRef?.getSnapshot().context.projectName).toBe('titles today')
})

test('a new project opens as soon as the list has it, and a refused one is reported', async () => {
  const app = ready()
  const failures: unknown[] = []
  app.on('projectActionFailed', (failure) => failures.push(failure))
  const refusal = new Error('Folder already exists')
  answers.create_project = () => {
    throw refusal
  }
  app.send({ type: 'CREATE_PROJECT', name: 'new', parentPath: '/' })
  await waitFor(app, (state) => state.matches({ ready: 'projectList' }))
  expect(failures).toEqual([{ type: 'projectActionFailed', error: refusal }])

  const created = { ...clips, id: 'new' }
  answers.create_project = () => created
  answers.list_projects = () => [clips, created]
  app.send({ type: 'CREATE_PROJECT', name: 'new', parentPath: '/' })
  await waitFor(app, isOpen(created))
})

test('a project that the user has left again while the list loaded stays closed', async () => {
  const app = ready()
  app.send({ type: 'REFRESH_PROJECTS' })
  app.send(open(clips))
  app.send({ type: 'CLOSE_PROJECT' })
  await waitFor(app, (state) => state.matches({ ready: 'projectList' }))
  expect(app.getSnapshot().context.activeProjectId).toBeNull()
})

test('signing out closes the open project, and leaves nothing of the user', async () => {
  const app = ready()
  app.send(open(clips))
  const { activeProjectRef } = (await waitFor(app, isOpen(clips))).context
  app.send({ type: 'LOGOUT' })
  expect(activeProjectRef?.getSnapshot().status).toBe('stopped')
  const { context } = await waitFor(app, (state) => state.matches('login'))
  expect(context).toMatchObject({ activeProjectRef: null, activeProjectId: null, user: null })
})

test('projects that change while they load are loaded again', async () => {
  const lists: ((projects: ProjectMeta[]) => void)[] = []
  answers.list_projects = () => new Promise((resolve) => lists.push(resolve))
  const app = ready()
  for (let times = 0; times < 2; times++) app.send({ type: 'REFRESH_PROJECTS' })
  await expect.poll(() => lists.length).toBe(2)
  lists[0]?.([])
  lists[1]?.([clips])
  const { context } = await waitFor(app, (state) => state.matches({ ready: 'projectList' }))
  expect(context.projectList).toEqual([clips])
})
