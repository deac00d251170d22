import {
  createRootRoute,
  createRoute,
  createRouter,
  lazyRouteComponent,
  Navigate,
} from '@tanstack/react-router'
import { AppWindow } from './AppWindow'
import { AppMachineContext } from './appMachine'
import { SignedInFrame } from './frame/SignedInFrame'
import { projectRoutes } from './projectRoutes'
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

const homeRoute = createRoute({
  getParentRoute: () => frameRoute,
  path: '/',
  component: lazyRouteComponent(() => import('../areas/home/dashboard/HomeDashboard'), 'HomeDashboard'),
})

const settingsRoute = createRoute({
  getParentRoute: () => frameRoute,
  path: '/settings',
  component: lazyRouteComponent(
    () => import('../areas/account/settings/SettingsScreen'),
    'SettingsScreen',
  ),
})

const notificationsRoute = createRoute({
  getParentRoute: () => frameRoute,
  path: '/notifications',
  component: lazyRouteComponent(
    () => import('../areas/notifications/inbox/NotificationsScreen'),
    'NotificationsScreen',
  ),
})

const driveRoute = createRoute({
  getParentRoute: () => frameRoute,
  path: '/google-drive',
  component: lazyRouteComponent(
    () => import('../areas/drive/screen/GoogleDriveScreen'),
    'GoogleDriveScreen',
  ),
})

/** The frame's links appear with the routes they lead to. */
export const appRouter = createRouter({
  routeTree: rootRoute.addChildren([
    frameRoute.addChildren([
      homeRoute,
      settingsRoute,
      notificationsRoute,
      driveRoute,
      ...projectRoutes(frameRoute),
    ]),
  ]),
  notFoundMode: 'root',
})
turnToNewScreens(appRouter)
