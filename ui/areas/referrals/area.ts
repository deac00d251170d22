import { lazyRouteComponent } from '@tanstack/react-router'
import { type Area, SCREENS_ONLY } from '../../project/area'

/** Whom the user has brought, the collaborators they sell with, and what they earn. */
export const referrals: Area = {
  ...SCREENS_ONLY,
  screens: {
    '/referrals': {
      component: lazyRouteComponent(() => import('./screen/ReferralsScreen'), 'ReferralsScreen'),
    },
  },
}
