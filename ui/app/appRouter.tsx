import { createRootRoute, createRoute, createRouter, Navigate } from '@tanstack/react-router'
import { AppWindow } from './AppWindow'
import { AppMachineContext } from './appMachine'
import { ScreenFailure } from './frame/ScreenFailure'
import { SignedInFrame } from './frame/SignedInFrame'
import { areaRoutes } from './routes'
import { logDrawingFailure } from './startUp/ErrorBoundary'
import { turnToNewScreens } from './turnToNewScreens'

const rootRoute = createRootRoute({
  component: () => (
    <AppMachineContext.Provider>
      <AppWindow />
    </AppMachineContext.Provider>
  ),
  notFoundComponent: () => <Navigate to="/" replace />,
  errorComponent: false,
})

const frameRoute = createRoute({
  getParentRoute: () => rootRoute,
  id: 'frame',
  component: SignedInFrame,
  errorComponent: false,
})

/** The frame's links appear with the routes they lead to. */
export const appRouter = createRouter({
  routeTree: rootRoute.addChildren([frameRoute.addChildren(areaRoutes(frameRoute))]),
  notFoundMode: 'root',
  // A screen that fails makes way for this, within its frame. All else is left to the `ErrorBoundary`.
  defaultErrorComponent: ScreenFailure,
  defaultOnCatch: logDrawingFailure,
  disableGlobalCatchBoundary: true,
})
turnToNewScreens(appRouter)
