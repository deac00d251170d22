/*
 * Builds the route of the project list and a project route whose children are its tools. A
 * project's bare address and unknown tool names are sent on to its landing page, while a known
 * tool without a route of its own gets a shared page. Pages are loaded only when their route is
 * needed.
 */
import { type AnyRoute, createRoute, lazyRouteComponent, redirect } from '@tanstack/react-router'
import { PROJECT_TOOLS, projectLandingRoute } from '../project/tools'

const toolToCome = lazyRouteComponent(() => import('../project/page/ToolToCome'), 'ToolToCome')

/** The list of projects, and each project with its tools. */
export function projectRoutes(parent: AnyRoute): AnyRoute[] {
  const getParentRoute = () => parent
  const projectsIndexRoute = createRoute({
    getParentRoute,
    path: '/projects/',
    // Keeps only a real true; any other value, such as "yes", is dropped from the search.
    validateSearch: ({ create }): { create?: true } => (create === true ? { create } : {}),
    component: lazyRouteComponent(() => import('../areas/projects/list/ProjectsPage'), 'ProjectsPage'),
  })
  const projectRoute = createRoute({
    getParentRoute,
    path: '/projects/$projectId',
    component: lazyRouteComponent(() => import('../project/page/ProjectPage'), 'ProjectPage'),
  })

  const inProject = () => projectRoute
  // Replaces the history entry, so that going back does not land on the redirecting address again.
  const toLanding = (projectId: string) =>
    redirect({ ...projectLandingRoute(projectId), replace: true })
  return [
    projectsIndexRoute,
    projectRoute.addChildren([
      createRoute({
        getParentRoute: inProject,
        path: '/',
        beforeLoad: ({ params }) => {
          // Thrown before loading, so the router moves on without drawing a page for this address.
          throw toLanding(params.projectId)
        },
      }),
      createRoute({
        getParentRoute: inProject,
        path: 'video-workflow',
        component: lazyRouteComponent(
          () => import('../areas/videos/workflow/VideoWorkflowPage'),
          'VideoWorkflowPage',
        ),
      }),
      // One for all that are still to be built: the frame offers a tool that has a route of its own.
      createRoute({
        getParentRoute: inProject,
        path: '$tool',
        beforeLoad: ({ params }) => {
          // The named route above wins over this parameter. A listed id passes on to the shared
          // page; one that is not in PROJECT_TOOLS leads to the landing page.
          if (!PROJECT_TOOLS.some(({ id }) => id === params.tool)) throw toLanding(params.projectId)
        },
        component: toolToCome,
      }),
    ]),
  ]
}
