import type { Host, Rows } from '../room'
import { exportTimeline } from './exportTimeline'
import { editorImports } from './imports'
import { keepMedia, trashOtherMedia } from './media'

export function editorRows({ desktop, folders, runForPage, runToEnd, sender }: Host) {
  const imports = editorImports(folders.appDataDir)
  return {
    'editor:note_imports': (files) => runToEnd(imports.add(files)),
    'editor:keep_media': (media) => runForPage(keepMedia(imports, media)),
    'editor:trash_other_media': ({ projectDir, assetIds }) =>
      runToEnd(trashOtherMedia(imports, projectDir, assetIds, desktop.trash)),
    editor_export: ({ taskId, input }) =>
      runForPage(exportTimeline(taskId, input, sender('editor:export_progress'))),
  } satisfies Rows<'editor'>
}
