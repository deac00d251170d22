import type { EditorSceneLoadResult } from '../../../common/projects'
import { orFallback } from '../../lib/tryIo'
import { ProjectManager } from '../../services/ProjectManager'
import { type Host, NOT_BUILT, type Rows } from '../room'

export const editorRows = ({ run }: Host) =>
  ({
    save_editor_scene: ({ projectDir, scene }) =>
      run(ProjectManager.use((store) => store.saveEditorScene(projectDir, scene))),
    load_editor_scene: ({ projectDir }) =>
      run(
        ProjectManager.use((store) => store.loadEditorScene(projectDir)).pipe(
          orFallback<EditorSceneLoadResult>('load_editor_scene', { status: 'error' }),
        ),
      ),
    editor_export: NOT_BUILT,
  }) satisfies Rows<'editor'>
