/*
 * Registers the list of projects as a lazily loaded screen, with a watcher that runs while
 * somebody is signed in.
 */
import { lazyRouteComponent } from '@tanstack/react-router'
import { type Area, SCREENS_ONLY } from '../../project/area'
import { LostList } from './list/LostList'

/** The list of projects. */
export const projects: Area = {
  ...SCREENS_ONLY,
  whileSignedIn: LostList,
  screens: {
    '/projects/': {
      component: lazyRouteComponent(() => import('./list/ProjectsPage'), 'ProjectsPage'),
      // Keeps `create` only when it is the boolean true; the string 'true' is dropped.
      validateSearch: ({ create }): { create?: true } => (create === true ? { create } : {}),
    },
  },
}
