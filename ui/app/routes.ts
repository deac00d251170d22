/*
 * Turns the screens declared by the areas into routes and adds the project route, whose children
 * come from PROJECT_TOOLS. A screen or tool added to those lists gets its route without a change
 * here.
 */
import { type AnyRoute, createRoute, lazyRouteComponent, redirect } from '@tanstack/react-router'
import { projectLandingRoute } from '../project/tools'
import { AREAS, PROJECT_TOOLS } from './areas'

/** The screens of the areas, and each project with its tools. */
export const areaRoutes = (parent: AnyRoute, areas = AREAS): AnyRoute[] => [
  ...areas
    .flatMap(({ screens }) => Object.entries(screens))
    .map(([path, screen]) => createRoute({ getParentRoute: () => parent, path, ...screen })),
  projectRoute(parent),
]

function projectRoute(parent: AnyRoute): AnyRoute {
  const route = createRoute({
    getParentRoute: () => parent,
    path: '/projects/$projectId',
    component: lazyRouteComponent(() => import('../project/page/ProjectPage'), 'ProjectPage'),
  })
  const getParentRoute = () => route
  // Replaces the history entry, so that going back does not hit the redirect again.
  const toLanding = (projectId: string) =>
    redirect({ ...projectLandingRoute(projectId), replace: true })
  return route.addChildren([
    createRoute({
      getParentRoute,
      path: '/',
      beforeLoad: ({ params }) => {
        throw toLanding(params.projectId)
      },
    }),
    ...PROJECT_TOOLS.map(({ id, screen }) =>
      createRoute({ getParentRoute, path: id, component: screen }),
    ),
    createRoute({
      getParentRoute,
      path: '$',
      // Catches whatever no tool's path matches, deeper paths included, and leads to the project's
      // landing page.
      beforeLoad: ({ params }) => {
        throw toLanding(params.projectId)
      },
    }),
  ])
}
