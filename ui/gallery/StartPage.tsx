/*
 * Shows the window's start-up and sign-in screens as scenes to choose from. Each entry of SCREENS
 * is a machine state with optional context, the reason why another page has the application, or
 * null for a crash. Scenes passes the chosen entry to screenOf, which picks the matching
 * component, and an ErrorBoundary around it catches what fails while drawing.
 */
import type { AssetProgress } from '../../common/assets'
import { ErrorBoundary } from '../app/startUp/ErrorBoundary'
import { OtherPageScreen } from '../app/startUp/OtherPageScreen'
import type { Waiting } from '../app/startUp/pageTurn'
import { Scenes } from './Sample'
import { SampleWindow, type SampleWindowProps } from './SampleWindow'

type Context = SampleWindowProps['context']

/**
 * Received counts in millions of bytes against a total of 130 million, so progress(52) stands at
 * 52 / 130 = 40 %. Fields in more come last and replace the defaults, as with total: 0 for an
 * unknown length.
 */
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
/**
 * The const assertion keeps each value a literal type; widened to string, they would no longer fit
 * the machine's state type.
 */
const checks = {
  ffmpeg: 'checking',
  storage: 'done',
  assets: 'done',
} as const

const SCREENS: Record<string, [SampleWindowProps['state'], Context?] | Waiting | null> = {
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
  'Signed out by the service': [{ login: 'idle' }, { loginProblem: 'ended' }],
  'Opening the browser': [{ login: { deviceFlow: 'initiating' } }, { loginMethod: 'google' }],
  'Waiting for approval': [{ login: { deviceFlow: { polling: 'waiting' } } }, signIn],
  'Trying again': [{ login: { deviceFlow: { polling: 'retryAvailable' } } }, signIn],
  'Open elsewhere': 'open',
  'Replaced by another tab': 'replaced',
  'Another tab is busy': 'busy',
  'Another tab can not save': 'unsaved',
  'Drawing failed': null,
}

/** The whole window, from the first check until somebody is signed in. */
export const StartPage = () => (
  <>
    <h1 className="sr-only">Start</h1>
    <Scenes scenes={SCREENS}>
      {(screen) => <ErrorBoundary>{screenOf(screen)}</ErrorBoundary>}
    </Scenes>
  </>
)

/**
 * The order matters: null and strings are sorted out first, and what remains is the pair of state
 * and context. For an entry with a state alone, screen[1] is undefined and SampleWindow falls back
 * to an empty context.
 */
function screenOf(screen: (typeof SCREENS)[string]) {
  if (screen === null) return <Broken />
  if (typeof screen === 'string') return <OtherPageScreen waiting={screen} />
  return <SampleWindow state={screen[0]} context={screen[1]} />
}

/**
 * Has to be a component, not a call in screenOf: it then throws while React draws it below the
 * ErrorBoundary. Thrown by screenOf itself, the error would arise in the parent's render, outside
 * that boundary.
 */
function Broken(): never {
  throw new Error('Cannot read properties of undefined (reading "videos")')
}
