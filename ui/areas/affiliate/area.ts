import { lazyRouteComponent } from '@tanstack/react-router'
import { type Area, SCREENS_ONLY } from '../../project/area'

/** Products of shops that pay whoever sells them. */
export const affiliate: Area = {
  ...SCREENS_ONLY,
  screens: {
    '/affiliate': {
      component: lazyRouteComponent(() => import('./products/AffiliateScreen'), 'AffiliateScreen'),
    },
  },
}
