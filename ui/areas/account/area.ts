import { lazyRouteComponent } from '@tanstack/react-router'
import { type Area, SCREENS_ONLY } from '../../project/area'

/** The user's account and devices, and the settings of the application. */
export const account: Area = {
  ...SCREENS_ONLY,
  screens: {
    '/settings': {
      component: lazyRouteComponent(() => import('./settings/SettingsScreen'), 'SettingsScreen'),
    },
  },
}
