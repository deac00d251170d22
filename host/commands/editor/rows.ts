import type { EditorSceneLoadResult } from '../../../common/editor'
import { orFallback } from '../../lib/tryIo'
import type { Host, Rows } from '../room'
import { exportTimeline } from './exportTimeline'
import { keepMedia, trashOtherMedia } from './media'
import { loadEditorScene, saveEditorScene } from './scene'

export const editorRows = ({ desktop, runForPage, runToEnd, sender }: Host) =>
  ({
    save_editor_scene: ({ projectDir, scene }) => runToEnd(saveEditorScene(projectDir, scene)),
    load_editor_scene: ({ projectDir }) =>
      runForPage(
        loadEditorScene(projectDir).pipe(
          orFallback<EditorSceneLoadResult>('load_editor_scene', { status: 'error' }),
        ),
      ),
    'editor:keep_media': (media) => runForPage(keepMedia(media)),
    'editor:trash_other_media': ({ projectDir, assetIds }) =>
      runToEnd(trashOtherMedia(projectDir, assetIds, desktop.trash)),
    editor_export: ({ taskId, input }) =>
      runForPage(exportTimeline(taskId, input, sender('editor:export_progress'))),
  }) satisfies Rows<'editor'>
