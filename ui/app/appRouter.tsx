import {
  createRootRoute,
  createRoute,
  createRouter,
  Navigate,
  Outlet,
} from '@tanstack/react-router'
import { HomePage } from '../routes/home/HomePage'
import { AppMachineContext } from './appMachine'
import { SignedInFrame } from './frame/SignedInFrame'
import { projectRoutes } from './projectRoutes'
import { turnToNewScreens } from './turnToNewScreens'

const rootRoute = createRootRoute({
  component: () => (
    <AppMachineContext.Provider>
      <Outlet />
    </AppMachineContext.Provider>
  ),
  notFoundComponent: () => <Navigate to="/" replace />,
})

const frameRoute = createRoute({
  getParentRoute: () => rootRoute,
  id: 'frame',
  component: SignedInFrame,
})

const homeRoute = createRoute({
  getParentRoute: () => frameRoute,
  path: '/',
  component: HomePage,
})

/** The frame's links appear with the routes they lead to. */
export const appRouter = createRouter({
  routeTree: rootRoute.addChildren([
    frameRoute.addChildren([homeRoute, ...projectRoutes(frameRoute)]),
  ]),
  notFoundMode: 'root',
})
turnToNewScreens(appRouter)
