import { lazyRouteComponent } from '@tanstack/react-router'
import { type Area, SCREENS_ONLY } from '../../project/area'

/** What the user has made so far. */
export const home: Area = {
  ...SCREENS_ONLY,
  screens: {
    '/': {
      component: lazyRouteComponent(() => import('./dashboard/HomeDashboard'), 'HomeDashboard'),
    },
  },
}
