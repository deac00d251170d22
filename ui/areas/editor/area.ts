/*
 * Describes the video editor to the rest of the app: one tool, its background work, the folder its
 * videos go to, and a component for signed-in users. The tool's page is loaded lazily, and videos
 * and voices made by the listed tools can be handed on to it.
 */
import { lazyRouteComponent } from '@tanstack/react-router'
import { Clapperboard } from 'lucide-react'
import { EDITOR_VIDEOS_DIR } from '../../../common/projects'
import { inBackground } from '../../client/logging'
import type { Area } from '../../project/area'
import { tool } from '../../project/tools'
import { ExportNews } from './export/ExportNews'
import { addMadeFiles } from './media/addFiles'
import { editorWork } from './work/editorWork'

/** The video that is put together by hand. */
export const editor: Area = {
  screens: {},
  tools: [
    tool('video-editor', 'videoEditor', {
      icon: Clapperboard,
      screen: lazyRouteComponent(() => import('./window/VideoEditorPage'), 'VideoEditorPage'),
      receive: {
        from: [
          'voice-workflow',
          'scene-workflow',
          'video-workflow',
          'title-workflow',
          'tiktok-downloader',
        ],
        takes: ['video', 'voice'],
        descriptionKey: 'nextStep.desc.video-editor',
        // `add` hands the promise of `addMadeFiles` to `inBackground` instead of awaiting it here.
        add: ({ dir }, paths) => inBackground(addMadeFiles(dir, paths)),
      },
    }),
  ],
  work: editorWork,
  outputs: { source: 'composed', folder: EDITOR_VIDEOS_DIR, toolId: 'video-editor' },
  whileSignedIn: ExportNews,
}
