import type { Host, Rows } from '../room'
import { exportTimeline } from './exportTimeline'
import { keepMedia, trashOtherMedia } from './media'

export const editorRows = ({ desktop, runForPage, runToEnd, sender }: Host) =>
  ({
    'editor:keep_media': (media) => runForPage(keepMedia(media)),
    'editor:trash_other_media': ({ projectDir, assetIds }) =>
      runToEnd(trashOtherMedia(projectDir, assetIds, desktop.trash)),
    editor_export: ({ taskId, input }) =>
      runForPage(exportTimeline(taskId, input, sender('editor:export_progress'))),
  }) satisfies Rows<'editor'>
