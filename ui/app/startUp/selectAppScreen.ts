import type { SnapshotFrom } from 'xstate'
import type { appMachine } from '../appMachine'

export type AppScreen = 'loading' | 'assets' | 'onboarding' | 'error' | 'login' | 'ready'

/** By the state of the application; what is not here belongs to who is signed in. */
const SCREENS: Record<string, AppScreen> = {
  initializing: 'loading',
  reprobingFfmpeg: 'loading',
  afterAssets: 'loading',
  checkingAuth: 'loading',
  loggingOut: 'loading',
  downloadingAssets: 'assets',
  assetsError: 'assets',
  onboarding: 'onboarding',
  error: 'error',
  login: 'login',
}

export function selectAppScreen({ value }: SnapshotFrom<typeof appMachine>): AppScreen {
  const [state = ''] = typeof value === 'string' ? [value] : Object.keys(value)
  return SCREENS[state] ?? 'ready'
}
