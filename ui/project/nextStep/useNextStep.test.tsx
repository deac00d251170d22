import '../../gallery/fakeHost'
import {
  createMemoryHistory,
  createRootRoute,
  createRouter,
  RouterProvider,
} from '@tanstack/react-router'
import { act, type ReactNode } from 'react'
import { expect, test } from 'vitest'
import { createActor, waitFor } from 'xstate'
import { POOL_KEYS } from '../../../common/pools'
import { AppMachineContext } from '../../app/appMachine'
import { projectMachine } from '../projectMachine'
import { appSnapshot } from '../../testing/appSnapshot'
import { renderHook } from '../../testing/render'
import { useNextStep } from './useNextStep'

test('files reach the pools that they are meant for, and the user follows them', async () => {
  const input = { projectId: 'p1', projectName: 'Shop' }
  const project = createActor(projectMachine, { input }).start()
  await waitFor(project, (snapshot) => snapshot.matches('ready'))
  const pooled = () => {
    const pools = project.getSnapshot().context.mediaPoolRef?.getSnapshot().context.pools
    return POOL_KEYS.flatMap((key) => pools?.[key].map((item) => `${key} ${item.originalPath}`))
  }
  const history = createMemoryHistory()
  const nextStep = await renderHook(useNextStep, ({ children }: { children: ReactNode }) => {
    const routeTree = createRootRoute({ component: () => children })
    return (
      <AppMachineContext.Provider
        options={{ snapshot: appSnapshot({ activeProjectRef: project }) }}
      >
        <RouterProvider router={createRouter({ routeTree, history })} />
      </AppMachineContext.Provider>
    )
  })

  await act(async () => nextStep.current.send('video-workflow', [], 'aOpen'))
  expect(history.location.pathname).toBe('/')

  await act(async () => nextStep.current.send('video-workflow', ['/a.wav'], 'aOpen'))
  expect(history.location.pathname).toBe('/projects/p1/video-workflow')
  expect(pooled()).toEqual(['aOpen /a.wav'])

  await act(async () =>
    nextStep.current.sendToPools({ aOpen: ['/a.wav', '/b.wav'], aBody: ['/a.wav'] }),
  )
  expect(pooled()).toEqual(['aOpen /a.wav', 'aOpen /b.wav', 'aBody /a.wav'])
})
