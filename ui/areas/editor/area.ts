import { lazyRouteComponent } from '@tanstack/react-router'
import { Clapperboard } from 'lucide-react'
import type { Area } from '../../project/area'
import { tool } from '../../project/tools'
import { editorWork } from './work/editorWork'

/** The video that is put together by hand. */
export const editor: Area = {
  screens: {},
  tools: [
    tool('video-editor', 'videoEditor', {
      icon: Clapperboard,
      screen: lazyRouteComponent(() => import('./window/VideoEditorPage'), 'VideoEditorPage'),
      receive: null,
    }),
  ],
  work: editorWork,
  outputs: null,
}
