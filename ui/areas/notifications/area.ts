import { lazyRouteComponent } from '@tanstack/react-router'
import { type Area, SCREENS_ONLY } from '../../project/area'
import { PushBridge } from './work/PushBridge'

/** What the service tells the user, here and on the desktop. */
export const notifications: Area = {
  ...SCREENS_ONLY,
  screens: {
    '/notifications': {
      component: lazyRouteComponent(
        () => import('./inbox/NotificationsScreen'),
        'NotificationsScreen',
      ),
    },
  },
  whileSignedIn: PushBridge,
}
