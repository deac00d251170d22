/*
 * Draws the frame of the signed-in application at a chosen path, inside a router and query client
 * made for each mounted instance. SampleApp hands its path or history to createSampleRouter, which
 * hangs the screens below a root route that draws the frame. A list of paths becomes plain pages
 * titled with their own path, while a function receives the root route and returns the child
 * routes itself. SampleUser wraps the router, so frame and pages read the same user and projects.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import {
  type AnyRoute,
  createMemoryHistory,
  createRootRoute,
  createRoute,
  createRouter,
  Outlet,
  type RouterHistory,
  RouterProvider,
  redirect,
  useLocation,
} from '@tanstack/react-router'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectMeta } from '../../common/projects'
import { PROJECT_TOOLS } from '../app/areas'
import { ScreenFailure } from '../app/frame/ScreenFailure'
import { SignedInFrame } from '../app/frame/SignedInFrame'
import { turnToNewScreens } from '../app/turnToNewScreens'
import { HeaderContent } from '../kit/content/HeaderContent'
import { Button } from '../kit/controls/Button'
import { TopbarPortal } from '../kit/layout/TopbarPortal'
import type { SessionUser } from '../online/account'
import { OtherProjectGuard } from '../project/OtherProjectGuard'
import { projectLandingRoute } from '../project/tools'
import { TutorialButton } from '../project/tutorial/Tutorial'
import { SampleUser } from './SampleUser'

/**
 * Compared by identity in plainRoutes: this very array also brings the project routes, while a
 * copy with the same paths would bring plain pages alone.
 */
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

/** Paths that get a plain page, or the application's own routes below the frame. */
type Screens = string[] | ((frame: AnyRoute) => AnyRoute[])

/** Routes that all show the same screen. */
export const routesTo =
  (component: () => ReactNode, ...paths: string[]) =>
  (frame: AnyRoute): AnyRoute[] =>
    paths.map((path) => createRoute({ getParentRoute: () => frame, path, component }))

function createSampleRouter(history: RouterHistory, screens: Screens) {
  const root = createRootRoute({
    component: () => (
      <>
        <OtherProjectGuard />
        <SignedInFrame />
      </>
    ),
  })
  const router = createRouter({
    routeTree: root.addChildren(
      typeof screens === 'function' ? screens(root) : plainRoutes(root, screens),
    ),
    history,
    defaultErrorComponent: ScreenFailure,
  })
  turnToNewScreens(router)
  return router
}

function plainRoutes(root: AnyRoute, screens: string[]): AnyRoute[] {
  const screenRoutes = routesTo(PlainPage, ...screens)(root)
  if (screens !== SCREENS) return screenRoutes
  const projectRoute = createRoute({
    getParentRoute: () => root,
    path: '/projects/$projectId',
    component: ProjectPage,
  })
  const landing = createRoute({
    getParentRoute: () => projectRoute,
    path: '/',
    // Thrown before the route loads, so the bare project path never draws a page. With replace,
    // the redirect takes over the history entry, and going back does not land here and get sent
    // forward again.
    beforeLoad: ({ params }) => {
      throw redirect({ ...projectLandingRoute(params.projectId), replace: true })
    },
  })
  const tools = PROJECT_TOOLS.map(({ id }) => id)
  // The ids serve as paths relative to the project route, so a tool with id 'x' answers at
  // '/projects/$projectId/x'.
  const toolRoutes = routesTo(PlainPage, ...tools)(projectRoute)
  return [...screenRoutes, projectRoute.addChildren([landing, ...toolRoutes])]
}

interface SampleAppProps {
  path?: string
  /** Instead of the path, for who wants to see where it leads. */
  history?: RouterHistory
  /** Only these, as while the others are still being built. */
  screens?: Screens
  user: SessionUser | null
  projects: ProjectMeta[]
}

/** The application's frame around plain pages, with an address bar and answers of its own. */
export function SampleApp(props: SampleAppProps) {
  const { path = '/', history, screens = SCREENS, user, projects } = props
  // Built on the first render and then kept, since a new router would lose the current location.
  // Later changes of path, history or screens have no effect until the component is mounted anew.
  const [router] = useState(() =>
    createSampleRouter(history ?? createMemoryHistory({ initialEntries: [path] }), screens),
  )
  // By default a failed query is tried three more times with growing pauses; without retries its
  // error shows at once.
  const [queryClient] = useState(
    () => new QueryClient({ defaultOptions: { queries: { retry: false } } }),
  )
  return (
    <QueryClientProvider client={queryClient}>
      <SampleUser user={user} projects={projects}>
        <RouterProvider router={router} />
      </SampleUser>
    </QueryClientProvider>
  )
}
