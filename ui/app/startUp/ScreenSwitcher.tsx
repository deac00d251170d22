/*
 * Shows the screen that fits the application machine's state, with the shared fan behind it. The
 * selector names the target, and the transition hook delays the switch until the old screen has
 * faded out. While the two differ, the context tells the old screen to keep what it shows.
 */
import type { ComponentType } from 'react'
import { AppMachineContext } from '../appMachine'
import { AssetDownloadScreen } from './AssetDownloadScreen'
import { LoadingScreen } from './LoadingScreen'
import { LoginScreen } from './LoginScreen'
import { MissingDependenciesScreen } from './MissingDependenciesScreen'
import { OnboardingScreen } from './OnboardingScreen'
import { ReadyScreen } from './ReadyScreen'
import { StartFan } from './StartScreen'
import { type AppScreen, selectAppScreen } from './selectAppScreen'
import { LeavingContext } from './useScreenState'
import { useScreenTransition } from './useScreenTransition'

const SCREENS: Record<AppScreen, ComponentType> = {
  loading: LoadingScreen,
  assets: AssetDownloadScreen,
  onboarding: OnboardingScreen,
  error: MissingDependenciesScreen,
  login: LoginScreen,
  ready: ReadyScreen,
}

export function ScreenSwitcher() {
  const target = AppMachineContext.useSelector(selectAppScreen)
  const { renderedScreen, containerRef } = useScreenTransition(target)
  // Looks up the rendered screen, not the target: from login to ready, login stays mounted until
  // its fade has ended.
  const Screen = SCREENS[renderedScreen]
  return (
    <div className="fan-stage">
      {renderedScreen !== 'ready' && <StartFan leaving={target === 'ready'} />}
      <div ref={containerRef} className="relative h-full">
        <LeavingContext value={renderedScreen !== target}>
          <Screen />
        </LeavingContext>
      </div>
    </div>
  )
}
