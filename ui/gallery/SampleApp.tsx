import {
  createMemoryHistory,
  createRootRoute,
  createRoute,
  createRouter,
  Outlet,
  RouterProvider,
  redirect,
  useLocation,
} from '@tanstack/react-router'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectMeta } from '../../common/projects'
import { AppMachineContext } from '../app/appMachine'
import { SignedInFrame } from '../app/frame/SignedInFrame'
import { PROJECT_TOOLS, projectLandingRoute } from '../app/tools'
import { turnToNewScreens } from '../app/turnToNewScreens'
import { TutorialButton } from '../help/Tutorial'
import { HeaderContent } from '../kit/content/HeaderContent'
import { Button } from '../kit/controls/Button'
import { TopbarPortal } from '../kit/layout/TopbarPortal'
import type { SessionUser } from '../online/account'
import { appSnapshot } from '../testing/appSnapshot'

const SCREENS = [
  '/',
  '/affiliate',
  '/google-drive',
  '/notifications',
  '/referrals',
  '/settings',
  '/tiktok-profiles',
  '/projects/',
]

const PlainPage = () => <HeaderContent title={useLocation().pathname} />

const ProjectPage = () => (
  <>
    <TopbarPortal>
      <TutorialButton />
      <Button variant="outline" size="sm">
        {useTranslation().t('output.openFolder')}
      </Button>
    </TopbarPortal>
    <Outlet />
  </>
)

function createSampleRouter(path: string, screens: string[]) {
  const root = createRootRoute({ component: SignedInFrame })
  const getParentRoute = () => root
  const screenRoutes = screens.map((screen) =>
    createRoute({ getParentRoute, path: screen, component: PlainPage }),
  )
  const projectRoute = createRoute({
    getParentRoute,
    path: '/projects/$projectId',
    component: ProjectPage,
  })
  const landing = createRoute({
    getParentRoute: () => projectRoute,
    path: '/',
    beforeLoad: ({ params }) => {
      throw redirect({ ...projectLandingRoute(params.projectId), replace: true })
    },
  })
  const toolRoutes = [...PROJECT_TOOLS.map(({ id }) => id), 'video-editor'].map((id) =>
    createRoute({ getParentRoute: () => projectRoute, path: id, component: PlainPage }),
  )
  const routes = [...screenRoutes, projectRoute.addChildren([landing, ...toolRoutes])]
  const router = createRouter({
    routeTree: root.addChildren(screens === SCREENS ? routes : screenRoutes),
    history: createMemoryHistory({ initialEntries: [path] }),
  })
  turnToNewScreens(router)
  return router
}

interface SampleAppProps {
  path?: string
  /** Only these, as while the others are still being built. */
  screens?: string[]
  user: SessionUser | null
  projects: ProjectMeta[]
}

/** The application's frame around plain pages, on an address bar of its own. */
export function SampleApp({ path = '/', screens = SCREENS, user, projects }: SampleAppProps) {
  const [router] = useState(() => createSampleRouter(path, screens))
  const [snapshot] = useState(() => appSnapshot({ user, projectList: projects }))
  return (
    <AppMachineContext.Provider options={{ snapshot }}>
      <RouterProvider router={router} />
    </AppMachineContext.Provider>
  )
}
