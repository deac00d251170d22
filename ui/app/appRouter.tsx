import {
  createRootRoute,
  createRoute,
  createRouter,
  Navigate,
  Outlet,
} from '@tanstack/react-router'
import { HomePage } from '../routes/home/HomePage'
import { AppMachineContext } from './appMachine'
import { focusNewScreens } from './focusNewScreens'

const rootRoute = createRootRoute({
  component: () => (
    <AppMachineContext.Provider>
      <Outlet />
    </AppMachineContext.Provider>
  ),
  notFoundComponent: () => <Navigate to="/" replace />,
})

const homeRoute = createRoute({
  getParentRoute: () => rootRoute,
  path: '/',
  component: HomePage,
})

/** The frame's links appear with the routes they lead to. */
export const appRouter = createRouter({ routeTree: rootRoute.addChildren([homeRoute]) })
focusNewScreens(appRouter)
