/*
 * Registers the titles area with the project: its two tools, the work they belong to and the
 * folder its output goes to. Screens are imported lazily, so their code loads only when needed.
 * Only the title workflow receives videos from other tools; the thumbnail tool takes none.
 */
import { lazyRouteComponent } from '@tanstack/react-router'
import { Captions, Type } from 'lucide-react'
import { TITLE_CARD_DIR } from '../../../common/projects'
import type { Area } from '../../project/area'
import { tool, workflow } from '../../project/tools'
import { workIn } from '../../project/work'
import { titleWork } from './work/titleWork'

/** Titles and captions on finished videos. */
export const titles: Area = {
  screens: {},
  tools: [
    tool('auto-thumbnail', 'autoThumbnail', {
      icon: Captions,
      screen: lazyRouteComponent(() => import('./older/AutoThumbnailPage'), 'AutoThumbnailPage'),
      receive: null,
    }),
    workflow('title-workflow', 'titleWorkflow', {
      icon: Type,
      steps: ['titleWorkflow.step1', 'titleWorkflow.step2', 'titleWorkflow.step3'],
      screen: lazyRouteComponent(() => import('./workflow/TitleWorkflowPage'), 'TitleWorkflowPage'),
      receive: {
        from: ['video-workflow', 'scene-workflow', 'tiktok-downloader', 'video-editor'],
        takes: ['video'],
        descriptionKey: 'nextStep.desc.title-workflow',
        // Looks up the title work of the project in `dir` at the moment of the handover; without
        // one, nothing is added.
        add: ({ dir }, paths) => workIn(dir, titleWork)?.actions.handleAddVideos(paths),
      },
    }),
  ],
  work: titleWork,
  outputs: { source: 'titled', folder: TITLE_CARD_DIR, toolId: 'title-workflow' },
}
