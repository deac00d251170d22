import { type AnyRoute, createRoute, type RouteComponent } from '@tanstack/react-router'
import { ProjectPage } from '../project/page/ProjectPage'

/**
 * Shows an older screen at the address of the workflow that has taken its place. At its own address the clock
 * would keep it closed.
 */
export const olderScreen =
  (workflow: string, component: RouteComponent) =>
  (frame: AnyRoute): AnyRoute[] => {
    const getParentRoute = () => frame
    const project = createRoute({
      getParentRoute,
      path: '/projects/$projectId',
      component: ProjectPage,
    })
    return [
      project.addChildren([
        createRoute({ getParentRoute: () => project, path: workflow, component }),
      ]),
    ]
  }
