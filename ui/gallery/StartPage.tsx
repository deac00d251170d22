import type { AssetProgress } from '../../common/assets'
import type { ProjectMeta } from '../../common/projects'
import { ErrorBoundary } from '../app/startUp/ErrorBoundary'
import { hostState } from './fakeHost'
import { Scenes } from './Sample'
import { SampleWindow, type SampleWindowProps } from './SampleWindow'
import { projects } from './sampleData'

type Context = SampleWindowProps['context']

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
const checks = {
  ffmpeg: 'checking',
  storage: 'done',
  assets: 'done',
  tiktokEngine: 'done',
} as const
const manyProjects = Array.from({ length: 12 }, (_, index): ProjectMeta => {
  const { name = '' } = projects[index % projects.length] ?? {}
  const time = Date.now() - index * 1e7
  return { id: `many${index}`, name, createdAt: time, updatedAt: time }
})

/** Each with the projects that the host has. */
const SCREENS: Record<string, [SampleWindowProps['state'], Context?, ProjectMeta[]?] | null> = {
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
  'Dependencies missing': ['error'],
  Greeting: [{ onboarding: 'idle' }],
  'Sign-in': [{ login: 'idle' }],
  'Service unreachable': [
    { login: 'idle' },
    { loginProblem: 'unreachable', canRetrySession: true },
  ],
  'Sign-in failed': [{ login: 'idle' }, { loginProblem: 'failed' }],
  'Opening the browser': [{ login: { deviceFlow: 'initiating' } }, { loginMethod: 'google' }],
  'Waiting for approval': [{ login: { deviceFlow: { polling: 'waiting' } } }, signIn],
  'Trying again': [{ login: { deviceFlow: { polling: 'retryAvailable' } } }, signIn],
  'Home, empty': ['ready'],
  'Home, full': ['ready', {}, manyProjects],
  'Drawing failed': null,
}

/** The whole window, from the first check to the overview. */
export const StartPage = () => (
  <>
    <h1 className="sr-only">Start</h1>
    <Scenes
      scenes={SCREENS}
      prepare={(screen) => {
        hostState.projects = screen?.[2] ?? []
      }}
    >
      {(screen) => (
        <ErrorBoundary>
          {screen ? <SampleWindow state={screen[0]} context={screen[1]} /> : <Broken />}
        </ErrorBoundary>
      )}
    </Scenes>
  </>
)

function Broken(): never {
  throw new Error('Cannot read properties of undefined (reading "videos")')
}
