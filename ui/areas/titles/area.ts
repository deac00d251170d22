import { Captions, Type } from 'lucide-react'
import type { Area } from '../../project/area'
import { TO_COME, tool, workflow } from '../../project/tools'

/** Titles and captions on finished videos. */
export const titles: Area = {
  screens: {},
  tools: [
    tool('auto-thumbnail', 'autoThumbnail', { icon: Captions, ...TO_COME }),
    workflow('title-workflow', 'titleWorkflow', {
      icon: Type,
      steps: ['titleWorkflow.step1', 'titleWorkflow.step2', 'titleWorkflow.step3'],
      ...TO_COME,
    }),
  ],
  work: null,
  outputs: { source: 'titled', folder: 'title-card', toolId: 'title-workflow' },
}
