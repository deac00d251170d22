/*
 * Registers two tools that make videos, an older generator and a workflow in steps, whose screens
 * are loaded when they are first needed. Just the workflow takes files from other tools, and it
 * puts them into the pools of the project's video work. Both tools share that work.
 */
import { lazyRouteComponent } from '@tanstack/react-router'
import { Video, Workflow } from 'lucide-react'
import { VIDEOS_DIR } from '../../../common/projects'
import type { Area } from '../../project/area'
import { tool, workflow } from '../../project/tools'
import { workIn } from '../../project/work'
import { receiveInPool } from './work/addToPool'
import { videoWork } from './work/videoWork'

/** Many different videos out of the user's clips. */
export const videos: Area = {
  screens: {},
  tools: [
    tool('video-generator', 'videoGenerator', {
      icon: Video,
      screen: lazyRouteComponent(() => import('./older/VideoGeneratorPage'), 'VideoGeneratorPage'),
      receive: null,
    }),
    workflow('video-workflow', 'videoWorkflow', {
      icon: Workflow,
      steps: ['workflow.step1', 'workflow.step2', 'workflow.step3'],
      screen: lazyRouteComponent(() => import('./workflow/VideoWorkflowPage'), 'VideoWorkflowPage'),
      receive: {
        from: ['voice-workflow', 'scene-workflow', 'tiktok-downloader', 'video-editor'],
        takes: ['video', 'voice'],
        descriptionKey: 'nextStep.desc.video-workflow',
        pools: { video: ['vOpen', 'vBody', 'vEnd'], voice: ['aBody', 'aOpen', 'aEnd'] },
        // Does nothing without a place or without paths, or when `workIn` finds no video work for
        // the directory. The pool of the place becomes the event's `key`, and `earlierFiles` is
        // handed on unchanged.
        add({ dir }, paths, place) {
          if (!place || paths.length === 0) return
          const { pool: key, earlierFiles } = place
          const work = workIn(dir, videoWork)
          if (work) receiveInPool(work, { type: 'ADD_TO_POOL', key, paths, earlierFiles })
        },
      },
    }),
  ],
  work: videoWork,
  outputs: { source: 'batch', folder: VIDEOS_DIR, toolId: 'video-workflow' },
}
