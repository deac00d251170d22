/*
 * Runs the next-step hook inside a small router with an open project, and checks where it takes
 * the user and which files reach the media pools of the started video work. The steps share one
 * project and one history, so each expects what the steps before it left behind.
 */
import '../../gallery/fakeHost'
import {
  createMemoryHistory,
  createRootRoute,
  createRouter,
  RouterProvider,
} from '@tanstack/react-router'
import { act, type ReactNode } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { POOL_KEYS } from '../../../common/videos'
import { videoWork } from '../../areas/videos/work/videoWork'
import { SampleUser } from '../../gallery/SampleUser'
import { renderHook } from '../../testing/render'
import { OpenProjectContext } from '../activeProject'
import { keepWorking, startWork, workIn } from '../work'
import { useNextStep } from './useNextStep'

test('files reach the pools that they are meant for, and the user follows them', async () => {
  const project = { id: 'p1', dir: '/shop' }
  onTestFinished(keepWorking(await startWork([videoWork], project), () => {}))
  const pooled = () => {
    const pools = workIn('/shop', videoWork)?.mediaPoolRef.getSnapshot().context.pools
    return POOL_KEYS.flatMap((key) => pools?.[key].map((item) => `${key} ${item.originalPath}`))
  }
  const history = createMemoryHistory()
  const nextStep = await renderHook(useNextStep, ({ children }: { children: ReactNode }) => {
    const routeTree = createRootRoute({ component: () => children })
    return (
      <SampleUser>
        <OpenProjectContext value={project}>
          <RouterProvider router={createRouter({ routeTree, history })} />
        </OpenProjectContext>
      </SampleUser>
    )
  })

  // With no paths, `send` returns before it navigates, so the user stays at "/".
  await act(async () => nextStep.current.send('video-workflow', [], 'aOpen'))
  expect(history.location.pathname).toBe('/')

  await act(async () => nextStep.current.send('video-workflow', ['/a.wav'], 'aOpen'))
  expect(history.location.pathname).toBe('/projects/p1/video-workflow')
  expect(pooled()).toEqual(['aOpen /a.wav'])

  // `/a.wav` is in `aOpen` already, so only `/b.wav` joins it there; `aBody` still takes `/a.wav`,
  // as each pool is compared by itself.
  await act(async () =>
    nextStep.current.sendToPools({ aOpen: ['/a.wav', '/b.wav'], aBody: ['/a.wav'] }),
  )
  expect(pooled()).toEqual(['aOpen /a.wav', 'aOpen /b.wav', 'aBody /a.wav'])

  // Each new file is listed with the names of its earlier versions. `/a2.wav` takes the place of
  // `/a.wav` in `aOpen`, while `aBody` is handed an empty list and keeps its own.
  const earlier = { '/a2.wav': ['a0.wav', 'a.wav'], '/b.wav': ['b0.wav'] }
  await act(async () => nextStep.current.sendToPools({ aOpen: ['/a2.wav', '/b.wav'] }, earlier))
  expect(pooled()).toEqual(['aOpen /a2.wav', 'aOpen /b.wav', 'aBody /a.wav'])
})
