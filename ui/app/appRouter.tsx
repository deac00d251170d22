import { createRootRoute, createRoute, createRouter, Navigate } from '@tanstack/react-router'
import { AppWindow } from './AppWindow'
import { AppMachineContext } from './appMachine'
import { SignedInFrame } from './frame/SignedInFrame'
import { areaRoutes } from './routes'
import { turnToNewScreens } from './turnToNewScreens'

const rootRoute = createRootRoute({
  component: () => (
    <AppMachineContext.Provider>
      <AppWindow />
    </AppMachineContext.Provider>
  ),
  notFoundComponent: () => <Navigate to="/" replace />,
})

const frameRoute = createRoute({
  getParentRoute: () => rootRoute,
  id: 'frame',
  component: SignedInFrame,
})

/** The frame's links appear with the routes they lead to. */
export const appRouter = createRouter({
  routeTree: rootRoute.addChildren([frameRoute.addChildren(areaRoutes(frameRoute))]),
  notFoundMode: 'root',
})
turnToNewScreens(appRouter)
