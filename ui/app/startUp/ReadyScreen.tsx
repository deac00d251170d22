/*
 * Draws the application for somebody who is signed in: the providers outside, then the background
 * parts of the areas, then the page the address names. It also joins two machines, that of the app
 * and that of the projects. Signing out by hand and a session ended by the server take the same
 * path, which asks about running work, closes the project and only then logs out.
 */
import { Outlet } from '@tanstack/react-router'
import { type ReactNode, useEffect, useEffectEvent } from 'react'
import { FeatureFlagsProvider } from '../../online/featureFlags'
import { SignedInContext } from '../../online/signedIn'
import { AreasContext } from '../../project/area'
import { type Ending, mayEndWork } from '../../project/mayEndWork'
import { OtherProjectGuard } from '../../project/OtherProjectGuard'
import { ProjectsContext } from '../../project/projectsMachine'
import { AppMachineContext } from '../appMachine'
import { AREAS, PROJECT_WORKS } from '../areas'
import { FramePart } from '../frame/FramePart'
import { TelemetryStarter } from './TelemetryStarter'
import { useScreenState } from './useScreenState'

/** What the address names. It lives exactly as long as somebody is signed in. */
export const ReadyScreen = () => (
  <FeatureFlagsProvider>
    <AreasContext value={AREAS}>
      <ProjectsContext.Provider options={{ input: { works: PROJECT_WORKS } }}>
        <SignedIn>
          <FramePart>
            <TelemetryStarter />
          </FramePart>
          {AREAS.map(
            ({ whileSignedIn: Part }, index) =>
              Part && (
                // biome-ignore lint/suspicious/noArrayIndexKey: the areas stay as they are
                <FramePart key={index}>
                  <Part />
                </FramePart>
              ),
          )}
          <FramePart>
            <OtherProjectGuard />
          </FramePart>
          <Outlet />
        </SignedIn>
      </ProjectsContext.Provider>
    </AreasContext>
  </FeatureFlagsProvider>
)

/**
 * Has to stand inside the projects provider, whose machine it needs to close the project.
 */
function SignedIn({ children }: { children: ReactNode }) {
  const app = AppMachineContext.useActorRef()
  const projects = ProjectsContext.useActorRef()
  const user = useScreenState(({ context }) => context.user)
  async function leave(ending: Ending) {
    // Whoever declines keeps everything as it is: the app machine is told to stay, and neither the
    // project nor the session is touched.
    if (!(await mayEndWork(ending))) return app.send({ type: 'STAY' })
    projects.send({ type: 'CLOSE_PROJECT' }) // at once, and not when this screen has faded out
    app.send({ type: 'LOGOUT' })
  }

  const isSignedOut = AppMachineContext.useSelector((state) =>
    state.matches({ ready: { ended: 'leaving' } }),
  )
  // As an effect event it is no dependency, so the effect runs when the signed-out state changes
  // and not with each drawing, which would ask the same question again.
  const signInAgain = useEffectEvent(() => leave('sessionEnd'))
  useEffect(() => {
    if (isSignedOut) signInAgain()
  }, [isSignedOut])

  return (
    <SignedInContext value={{ user, signOut: () => leave('signOut') }}>{children}</SignedInContext>
  )
}
