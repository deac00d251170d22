/*
 * Registers the scenes area: a detector tool and a three-step workflow, the work state behind them
 * and the folder where their output is found. The pages are imported dynamically, so their code
 * loads when a screen is needed. The detector takes nothing from other tools, whereas the workflow
 * accepts videos from the four listed under `from`.
 */
import { lazyRouteComponent } from '@tanstack/react-router'
import { Scissors, SquareScissors } from 'lucide-react'
import { EDITED_VIDEOS_DIR } from '../../../common/projects'
import type { Area } from '../../project/area'
import { tool, workflow } from '../../project/tools'
import { workIn } from '../../project/work'
import { sceneWork } from './work/sceneWork'

/** The scenes of long videos, cut out and edited. */
export const scenes: Area = {
  screens: {},
  tools: [
    tool('scene-detector', 'sceneDetector', {
      icon: Scissors,
      screen: lazyRouteComponent(() => import('./older/SceneDetectorPage'), 'SceneDetectorPage'),
      receive: null,
    }),
    workflow('scene-workflow', 'sceneWorkflow', {
      icon: SquareScissors,
      steps: ['sceneWorkflow.step1', 'sceneWorkflow.step2', 'sceneWorkflow.step3'],
      screen: lazyRouteComponent(() => import('./workflow/SceneWorkflowPage'), 'SceneWorkflowPage'),
      receive: {
        from: ['video-workflow', 'title-workflow', 'tiktok-downloader', 'video-editor'],
        takes: ['video'],
        descriptionKey: 'nextStep.desc.scene-workflow',
        // Hands the paths to the work kept for that directory. If `workIn` finds none, the
        // optional chaining makes this do nothing.
        add: ({ dir }, paths) => workIn(dir, sceneWork)?.actions.handleAddVideos(paths),
      },
    }),
  ],
  work: sceneWork,
  outputs: {
    source: 'edited',
    folder: EDITED_VIDEOS_DIR,
    hasFolders: true,
    toolId: 'scene-workflow',
  },
}
