import { lazyRouteComponent } from '@tanstack/react-router'
import { Send, Upload } from 'lucide-react'
import type { Area } from '../../project/area'
import { TO_COME, tool, workflow } from '../../project/tools'

/** Posting to TikTok. */
export const tiktok: Area = {
  screens: {
    '/tiktok-profiles': {
      component: lazyRouteComponent(
        () => import('./profiles/TikTokProfilesPage'),
        'TikTokProfilesPage',
      ),
    },
  },
  tools: [
    tool('tiktok-uploader', 'tiktokUploader', { icon: Upload, ...TO_COME }),
    workflow('tiktok-workflow', 'tiktokWorkflow', {
      icon: Send,
      steps: [
        'tiktokWorkflow.step1',
        'tiktokWorkflow.step2',
        'tiktokWorkflow.step3',
        'tiktokWorkflow.step4',
      ],
      ...TO_COME,
    }),
  ],
  work: null,
  outputs: null,
}
