import { lazyRouteComponent } from '@tanstack/react-router'
import { Download } from 'lucide-react'
import { TIKTOK_DOWNLOADS_DIR } from '../../../common/projects'
import type { Area } from '../../project/area'
import { tool } from '../../project/tools'
import { downloadWork } from './work/downloadWork'

/** The videos of the user's own TikTok channels, back on this computer. */
export const downloader: Area = {
  screens: {},
  tools: [
    tool('tiktok-downloader', 'tiktokDownloader', {
      icon: Download,
      screen: lazyRouteComponent(
        () => import('./screen/TikTokDownloaderPage'),
        'TikTokDownloaderPage',
      ),
      receive: null,
    }),
  ],
  work: downloadWork,
  outputs: {
    source: 'downloaded',
    folder: TIKTOK_DOWNLOADS_DIR,
    hasFolders: true,
    toolId: 'tiktok-downloader',
    isOnline: true,
  },
}
