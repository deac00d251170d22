/*
 * Describes TikTok posting to the rest of the app: the profiles screen, the older uploader, and
 * the workflow with its steps and the workflows it takes videos from. The screens are loaded
 * lazily, while the work and the questions are imported at once. Videos handed over from another
 * workflow enter through add.
 */
import { lazyRouteComponent } from '@tanstack/react-router'
import { Send, Upload } from 'lucide-react'
import { inBackground } from '../../client/logging'
import type { Area } from '../../project/area'
import { tool, workflow } from '../../project/tools'
import { TikTokQuestions } from './work/TikTokQuestions'
import { hideEarlier } from './work/tellEarlier'
import { handVideosOn, tiktokWork } from './work/tiktokWork'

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
    tool('tiktok-uploader', 'tiktokUploader', {
      icon: Upload,
      screen: lazyRouteComponent(() => import('./older/TikTokUploaderPage'), 'TikTokUploaderPage'),
      receive: null,
    }),
    workflow('tiktok-workflow', 'tiktokWorkflow', {
      icon: Send,
      steps: [
        'tiktokWorkflow.step1',
        'tiktokWorkflow.step2',
        'tiktokWorkflow.step3',
        'tiktokWorkflow.step4',
      ],
      screen: lazyRouteComponent(
        () => import('./workflow/TikTokWorkflowPage'),
        'TikTokWorkflowPage',
      ),
      receive: {
        from: ['video-workflow', 'scene-workflow', 'title-workflow', 'video-editor'],
        takes: ['video'],
        descriptionKey: 'nextStep.desc.tiktok-workflow',
        // The paths go to hideEarlier before the hand-over begins. The hand-over itself runs on in
        // the background, so add returns without waiting for it.
        add({ dir }, paths) {
          hideEarlier(paths)
          inBackground(handVideosOn(dir, paths))
        },
      },
    }),
  ],
  work: tiktokWork,
  outputs: null,
  whileSignedIn: TikTokQuestions,
}
