/*
 * Answers the editor's requests by handing each to an effect and choosing who runs it:
 * `runForPage` for work that ends with the page, `runToEnd` for work that has to finish. Noting,
 * keeping and trashing media share one `imports`, so what is noted first is known to the later
 * two.
 */
import { Effect } from 'effect'
import type { ImportedFile, WantedPhoto } from '../../../common/editor'
import { isWithin } from '../../../common/projects'
import type { Host, Rows } from '../room'
import { exportTimeline } from './exportTimeline'
import { editorImports } from './imports'
import { holdCopy, holdMedia, keepMedia, trashOtherMedia } from './media'

export function editorRows({ desktop, folders, runForPage, runToEnd, sender, window }: Host) {
  const imports = editorImports(folders.appDataDir)
  const drawPhoto = (photo: WantedPhoto) =>
    window.ask('editor:draw_photo', photo) as Promise<Uint8Array>
  return {
    async 'editor:note_imports'(files) {
      // A file inside its own project's folder is held there, and is not noted as an import.
      const isMade = ({ projectDir, path }: ImportedFile) => isWithin(projectDir, path)
      await runToEnd(imports.add(files.filter((file) => !isMade(file))))
      const made = files.filter(isMade)
      const held = await runToEnd(Effect.forEach(made, holdMedia))
      // `held` answers for `made` in the same order, so the index pairs them.
      const others = made.filter((_, index) => !held[index])
      // That takes a while, in which they can be used. With the page, it ends.
      runForPage(Effect.forEach(others, holdCopy)).catch(() => {})
    },
    'editor:keep_media': (media) => runForPage(keepMedia(imports, media)),
    'editor:trash_other_media': ({ projectDir, assetIds }) =>
      runToEnd(trashOtherMedia(imports, projectDir, assetIds, desktop.trash)),
    editor_export: ({ taskId, input }) =>
      runForPage(exportTimeline(taskId, input, sender('editor:export_progress'), drawPhoto)),
  } satisfies Rows<'editor'>
}
