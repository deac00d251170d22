import { lazyRouteComponent } from '@tanstack/react-router'
import { type Area, SCREENS_ONLY } from '../../project/area'
import { DriveBackups } from './work/DriveBackups'

/** The user's Google Drive: clips from there, and backups to it. */
export const drive: Area = {
  ...SCREENS_ONLY,
  screens: {
    '/google-drive': {
      component: lazyRouteComponent(
        () => import('./screen/GoogleDriveScreen'),
        'GoogleDriveScreen',
      ),
    },
  },
  whileSignedIn: DriveBackups,
}
