/*
 * Draws the application window with its machine placed directly in a given state. The snapshot
 * goes to the machine's provider, and a router in memory supplies the real area routes below the
 * signed-in frame, so that the window can show them when the state calls for it.
 */
import {
  createMemoryHistory,
  createRootRoute,
  createRoute,
  createRouter,
  RouterProvider,
} from '@tanstack/react-router'
import { useState } from 'react'
import type { ContextFrom, StateValueFrom } from 'xstate'
import { AppWindow } from '../app/AppWindow'
import { AppMachineContext, type appMachine } from '../app/appMachine'
import { SignedInFrame } from '../app/frame/SignedInFrame'
import { areaRoutes } from '../app/routes'
import { appSnapshot } from '../testing/appSnapshot'

function createSampleRouter() {
  const root = createRootRoute({ component: AppWindow })
  // Having an id in place of a path, this route wraps the areas in the frame without adding a
  // segment to their addresses.
  const frame = createRoute({ getParentRoute: () => root, id: 'frame', component: SignedInFrame })
  return createRouter({
    routeTree: root.addChildren([frame.addChildren(areaRoutes(frame))]),
    history: createMemoryHistory(),
  })
}

export interface SampleWindowProps {
  state: StateValueFrom<typeof appMachine>
  context?: Partial<ContextFrom<typeof appMachine>>
}

/** The whole window of an application that is in this state. Nothing of it is under way. */
export function SampleWindow({ state, context = {} }: SampleWindowProps) {
  const [router] = useState(createSampleRouter)
  // Made once per mount, so new props do not move the window to another state. Callers remount it
  // instead, as Scenes does by keying its content with the scene name.
  const [snapshot] = useState(() => appSnapshot(context, state))
  return (
    <AppMachineContext.Provider options={{ snapshot }}>
      <RouterProvider router={router} />
    </AppMachineContext.Provider>
  )
}
