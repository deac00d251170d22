import { createAtom, type ReadonlyAtom } from '@xstate/store-react'
import { z } from 'zod'
import { record, text } from '../../../../common/checks'
import type { EditorClip, EditorScene, EditorTrack, SavedAsset } from '../../../../common/editor'
import { invokeDraftSave, invokeListProjects } from '../../../client/ipcClient'
import { saveInBackground, saveWhenQuiet } from '../../../project/backgroundSaves'
import { loadProjectDraft } from '../../../project/projectDraft'
import type { OpenProject } from '../../../project/work'
import { type EditorDocument, libraryOf } from '../document/editorDocument'
import { createTrack } from '../document/tracks'

const sceneForm = z.object({
  version: z.literal(1),
  projectName: text,
  tracks: z.array(record<EditorTrack>()),
  clips: z.array(record<EditorClip>()),
  assets: z.array(record<SavedAsset>()),
})

/** What is kept with the project. */
interface Edited {
  document: EditorDocument
  /** The title of the video. */
  projectName: string
}

interface LoadedScene extends Edited {
  /** The project has none yet. */
  isNew: boolean
}

export async function loadScene({ id, dir }: OpenProject): Promise<LoadedScene> {
  const scene = await loadProjectDraft(dir, 'editor', sceneForm)
  const { tracks = [createTrack('visual', 1)], clips = [], assets = [] } = scene ?? {}
  return {
    document: { tracks, clips, assets, removedAssetIds: [], selectedClipIds: [] },
    projectName: scene?.projectName.trim() ? scene.projectName : await nameOfProject(id),
    isNew: scene === null,
  }
}

async function nameOfProject(id: string) {
  const projects = await invokeListProjects().catch(() => [])
  return projects.find((project) => project.id === id)?.name ?? ''
}

const sceneOf = ({ document, projectName }: Edited): EditorScene => ({
  version: 1,
  projectName,
  tracks: document.tracks,
  clips: document.clips,
  assets: libraryOf(document).map(
    ({ id, name, kind, filePath, durationSec, width, height }): SavedAsset => ({
      id,
      name,
      kind,
      filePath,
      durationSec,
      width,
      height,
    }),
  ),
})

const textOf = (edited: Edited) => JSON.stringify(sceneOf(edited))

/** `idle`: there was nothing to save yet. */
export type SaveStatus = 'idle' | 'saving' | 'saved' | 'error'

interface Saving {
  status: ReadonlyAtom<SaveStatus>
  stop(): void
}

/** Saves every change, until it is stopped. */
export function keepScene(
  projectDir: string,
  document: ReadonlyAtom<EditorDocument>,
  projectName: ReadonlyAtom<string>,
  isNew: boolean,
): Saving {
  const status = createAtom<SaveStatus>(isNew ? 'idle' : 'saved')
  const store = async (dir: string, latest: string) => {
    status.set('saving')
    await invokeDraftSave(dir, 'editor', latest).catch((error) => {
      status.set('error')
      throw error
    })
    status.set('saved')
  }
  const edited = createAtom(() => ({ document: document.get(), projectName: projectName.get() }))
  let known = textOf(edited.get())
  function save() {
    const text = textOf(edited.get())
    if (text === known) return // the user has only selected something
    known = text
    saveInBackground({ projectDir, name: 'editor', text, store })
  }
  const saving = edited.subscribe(() => saveWhenQuiet(projectDir, 'editor', save))
  return { status, stop: () => saving.unsubscribe() }
}
