import {
  createMemoryHistory,
  createRootRoute,
  createRoute,
  createRouter,
  RouterProvider,
} from '@tanstack/react-router'
import { useState } from 'react'
import type { ContextFrom, StateValueFrom } from 'xstate'
import type { AssetProgress } from '../../common/assets'
import type { ProjectMeta } from '../../common/projects'
import { AppWindow } from '../app/AppWindow'
import { AppMachineContext, type appMachine } from '../app/appMachine'
import { SignedInFrame } from '../app/frame/SignedInFrame'
import { ErrorBoundary } from '../app/startUp/ErrorBoundary'
import { Button } from '../kit/controls/Button'
import { HomeDashboard } from '../routes/home/HomeDashboard'
import { appSnapshot } from '../testing/appSnapshot'
import { projects } from './sampleData'

type Context = Partial<ContextFrom<typeof appMachine>>
type State = StateValueFrom<typeof appMachine>

const progress = (received: number, more: Partial<AssetProgress> = {}): Context => ({
  assetStatus: 'downloading',
  assetProgress: {
    phase: 'download',
    file: 'ffmpeg',
    index: 1,
    count: 1,
    received: received * 1e6,
    total: 130e6,
    ...more,
  },
})

const signIn: Context = {
  loginMethod: 'google',
  deviceLogin: {
    code: 'secret',
    userCode: 'K7M2QX',
    verificationUrl: 'https://example.com/device',
    manualUrl: '',
  },
}
const checks = { ffmpeg: 'probing', storage: 'done', assets: 'done', tiktokEngine: 'done' } as const
const manyProjects = Array.from({ length: 12 }, (_, index): ProjectMeta => {
  const { name = '' } = projects[index % projects.length] ?? {}
  const time = Date.now() - index * 1e7
  return { id: `many${index}`, name, createdAt: time, updatedAt: time }
})

const SCREENS: Record<string, [State, Context]> = {
  'Checks running': [
    { initializing: { ...checks, migration: 'done' } },
    { storageBaseDir: '/data', ffmpegStatus: 'idle' },
  ],
  'Session check': ['checkingAuth', { storageBaseDir: '/data', ffmpegStatus: 'ready' }],
  'Download begins': ['downloadingAssets', { assetStatus: 'downloading' }],
  'Download 40 %': ['downloadingAssets', progress(52)],
  'Download 100 %': ['downloadingAssets', progress(130)],
  'Second of three files': ['downloadingAssets', progress(65, { index: 2, count: 3 })],
  'Length unknown': ['downloadingAssets', progress(31, { total: 0 })],
  Verifying: ['downloadingAssets', progress(130, { phase: 'verify' })],
  'Download failed': ['assetsError', { ...progress(52), assetStatus: 'error' }],
  'Dependencies missing': ['error', {}],
  Greeting: [{ onboarding: 'idle' }, {}],
  'Sign-in': [{ login: 'idle' }, {}],
  'Service unreachable': [
    { login: 'idle' },
    { loginProblem: 'unreachable', canRetrySession: true },
  ],
  'Sign-in failed': [{ login: 'idle' }, { loginProblem: 'failed' }],
  'Opening the browser': [{ login: { deviceFlow: 'initiating' } }, { loginMethod: 'google' }],
  'Waiting for approval': [{ login: { deviceFlow: { polling: 'waiting' } } }, signIn],
  'Trying again': [{ login: { deviceFlow: { polling: 'retryAvailable' } } }, signIn],
  'Home, empty': [{ ready: 'projectList' }, {}],
  'Home, full': [{ ready: 'projectList' }, { projectList: manyProjects }],
  'Drawing failed': [{ ready: 'projectList' }, {}],
}

/** The whole window, from the first check to the overview. */
export function StartPage() {
  const [name, setName] = useState('Greeting')
  return (
    <div className="flex h-full flex-col">
      <h1 className="sr-only">Start</h1>
      <div className="flex flex-wrap gap-1 border-b p-1">
        {Object.keys(SCREENS).map((other) => (
          <Button
            key={other}
            size="xs"
            variant={other === name ? 'secondary' : 'ghost'}
            onClick={() => setName(other)}
          >
            {other}
          </Button>
        ))}
      </div>
      <div className="min-h-0 flex-1">
        <WindowSample key={name} name={name} />
      </div>
    </div>
  )
}

function createSampleRouter() {
  const root = createRootRoute({ component: AppWindow })
  const frame = createRoute({ getParentRoute: () => root, id: 'frame', component: SignedInFrame })
  const home = createRoute({ getParentRoute: () => frame, path: '/', component: HomeDashboard })
  return createRouter({
    routeTree: root.addChildren([frame.addChildren([home])]),
    history: createMemoryHistory(),
  })
}

function WindowSample({ name }: { name: string }) {
  const [router] = useState(createSampleRouter)
  const [snapshot] = useState(() => {
    const [state, context] = SCREENS[name] as [State, Context]
    return appSnapshot(context, state)
  })
  if (name === 'Drawing failed') {
    return (
      <ErrorBoundary>
        <Broken />
      </ErrorBoundary>
    )
  }
  return (
    <AppMachineContext.Provider options={{ snapshot }}>
      <RouterProvider router={router} />
    </AppMachineContext.Provider>
  )
}

function Broken(): never {
  throw new Error('Cannot read properties of undefined (reading "videos")')
}
