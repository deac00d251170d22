import { createAtom, type ReadonlyAtom } from '@xstate/store-react'
import { z } from 'zod'
import { number, record, text } from '../../../../common/checks'
import type { EditorClip, EditorScene, EditorTrack, SavedAsset } from '../../../../common/editor'
import type { StoredDraft } from '../../../../common/projects'
import { invokeDraftSave, invokeListProjects } from '../../../client/ipcClient'
import { saveInBackground, saveWhenQuiet, unsavedText } from '../../../project/backgroundSaves'
import { loadProjectDraft } from '../../../project/projectDraft'
import type { OpenProject } from '../../../project/work'
import { type EditorDocument, libraryOf } from '../document/editorDocument'
import { createTrack } from '../document/tracks'

/** The ruler of a longer video would stop the page. */
const LONGEST_SEC = 1_000_000

/** Without any of this, a part of the editor can't be drawn. */
const drawnTrack = z.object({ id: text })
const drawnAsset = z.object({
  id: text,
  name: text,
  kind: z.enum(['video', 'image', 'audio']),
  filePath: text.nullish(),
  durationSec: number,
  width: number.nullish(),
  height: number.nullish(),
})
const drawnClip = z.object({
  id: text,
  startSec: number.max(LONGEST_SEC),
  durationSec: number.min(0).max(LONGEST_SEC),
  transform: z.object({ x: number, y: number, scale: number, rotation: number, opacity: number }),
  volume: number,
  speed: number,
  text: z.object({ content: text, fontSize: number }).nullish(),
  shape: z.object({ widthPx: number, heightPx: number, strokeWidth: number }).nullish(),
  karaoke: z.object({ words: z.array(record()) }).nullish(),
  color: z
    .object({ brightness: number, contrast: number, saturation: number, warmth: number })
    .optional(),
  chroma: z.object({ color: text, similarity: number, blend: number }).nullish(),
  crop: z.object({ x: number, y: number, width: number, height: number }).optional(),
  audioFx: record().optional(),
})

/** Passed on as it came, with whatever else it has. */
const drawable = <Entry>(form: z.ZodType) =>
  z.custom<Entry>((value) => form.safeParse(value).success)

const sceneForm = z.object({
  version: z.literal(1),
  projectName: text,
  tracks: z.array(drawable<EditorTrack>(drawnTrack)),
  clips: z.array(drawable<EditorClip>(drawnClip)),
  assets: z.array(drawable<SavedAsset>(drawnAsset)),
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

const textOf = (edited: Edited) => JSON.stringify(sceneOf(edited) satisfies StoredDraft<'editor'>)

/** `idle`: nothing was saved yet. `saved`: the disk has all that the user has done. */
export type SaveStatus = 'idle' | 'saving' | 'saved' | 'error'

interface Saving {
  status: ReadonlyAtom<SaveStatus>
  /** Also what the disk should have. Where the folder of the project has gone, its page asks for it then. */
  saveAgain(): void
  stop(): void
}

/** Saves every change, until it is stopped. */
export function keepScene(
  projectDir: string,
  document: ReadonlyAtom<EditorDocument>,
  projectName: ReadonlyAtom<string>,
  isNew: boolean,
): Saving {
  const edited = createAtom(() => ({ document: document.get(), projectName: projectName.get() }))
  // The disk may have taken nothing when the project was last open.
  const isLacking = unsavedText(projectDir, 'editor') !== null
  /** What the disk was given last. */
  let given = isLacking ? null : textOf(edited.get())
  let saves = 0
  /** How that went. */
  const disk = createAtom<SaveStatus>(isNew ? 'idle' : 'saved')
  const isChanged = createAtom(false)

  function save() {
    const text = textOf(edited.get())
    if (text !== given) {
      given = text
      const number = ++saves
      const tell = (end: SaveStatus) => {
        if (number === saves) disk.set(end)
      }
      // While the disk takes nothing, that is what the user has to know.
      if (disk.get() !== 'error') disk.set('saving')
      const store = async (dir: string, latest: string) => {
        await invokeDraftSave(dir, 'editor', latest).catch((error) => {
          tell('error')
          throw error
        })
        tell('saved')
      }
      saveInBackground({ projectDir, name: 'editor', text, store })
    }
    isChanged.set(false)
  }
  if (isLacking) save()
  const saving = edited.subscribe((latest) => {
    // The user may only have selected something. What is changed back is noticed with the next save.
    if (!isChanged.get()) isChanged.set(textOf(latest) !== given)
    saveWhenQuiet(projectDir, 'editor', save)
  })
  return {
    status: createAtom(() => {
      const end = disk.get()
      return end === 'saved' && isChanged.get() ? 'saving' : end
    }),
    saveAgain() {
      if (unsavedText(projectDir, 'editor') !== null) return
      given = null
      save()
    },
    stop: () => saving.unsubscribe(),
  }
}
