/*
 * Stores a scene as JSON in its project's `editor` draft and reads it back, both by way of
 * `ProjectRegistry`.
 */
import type { EditorScene, EditorSceneLoadResult } from '../../../common/editor'
import { loadDraft, saveDraft } from '../../lib/drafts'
import { ProjectRegistry } from '../../services/ProjectRegistry'

/** Keeps what the editor shows with its project. */
export const saveEditorScene = (projectDir: string, scene: EditorScene) =>
  ProjectRegistry.use(({ saveInProject }) =>
    saveInProject(projectDir, () => saveDraft(projectDir, 'editor', JSON.stringify(scene))),
  )

export const loadEditorScene = (projectDir: string) =>
  ProjectRegistry.use(({ inProject }) => inProject(projectDir, () => readSceneFile(projectDir)))

/**
 * `null` stands for a draft that was never saved. A failed read and broken JSON both give `error`,
 * so that neither looks like an empty project.
 */
async function readSceneFile(projectDir: string): Promise<EditorSceneLoadResult> {
  try {
    const text = await loadDraft(projectDir, 'editor')
    return text === null ? { status: 'absent' } : { status: 'ok', scene: JSON.parse(text) }
  } catch {
    return { status: 'error' }
  }
}
