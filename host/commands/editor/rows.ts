import type { WantedPhoto } from '../../../common/editor'
import type { Host, Rows } from '../room'
import { exportTimeline } from './exportTimeline'
import { editorImports } from './imports'
import { keepMedia, trashOtherMedia } from './media'

export function editorRows({ desktop, folders, runForPage, runToEnd, sender, window }: Host) {
  const imports = editorImports(folders.appDataDir)
  const drawPhoto = (photo: WantedPhoto) =>
    window.ask('editor:draw_photo', photo) as Promise<Uint8Array>
  return {
    'editor:note_imports': (files) => runToEnd(imports.add(files)),
    'editor:keep_media': (media) => runForPage(keepMedia(imports, media)),
    'editor:trash_other_media': ({ projectDir, assetIds }) =>
      runToEnd(trashOtherMedia(imports, projectDir, assetIds, desktop.trash)),
    editor_export: ({ taskId, input }) =>
      runForPage(exportTimeline(taskId, input, sender('editor:export_progress'), drawPhoto)),
  } satisfies Rows<'editor'>
}
