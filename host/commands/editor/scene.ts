import { join } from 'node:path'
import type { EditorScene, EditorSceneLoadResult } from '../../../common/editor'
import { readFileGraceful } from '../../lib/atomicFile'
import { atomicWriteJson } from '../../lib/atomicWriteJson'
import { ProjectRegistry } from '../../services/ProjectRegistry'

const sceneFile = (projectDir: string) => join(projectDir, 'editor', 'scene.json')

/** Keeps what the editor shows with its project. */
export const saveEditorScene = (projectDir: string, scene: EditorScene) =>
  ProjectRegistry.use(({ saveInProject }) =>
    saveInProject(projectDir, () => atomicWriteJson(sceneFile(projectDir), scene)),
  )

export const loadEditorScene = (projectDir: string) =>
  ProjectRegistry.use(({ inProject }) => inProject(projectDir, () => readSceneFile(projectDir)))

async function readSceneFile(projectDir: string): Promise<EditorSceneLoadResult> {
  try {
    const text = await readFileGraceful(sceneFile(projectDir))
    return text === null ? { status: 'absent' } : { status: 'ok', scene: JSON.parse(text) }
  } catch {
    return { status: 'error' }
  }
}
