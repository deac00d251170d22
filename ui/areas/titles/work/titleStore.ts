/*
 * Loads the titles of a project into one atom, `batch`, and saves them again as they change. The
 * draft, its pictures and the output names are read side by side, and the pictures are back in the
 * designs before the atom is made. Exports, measured lengths and the undo history all write to
 * that atom, so one subscription in `keepTitleDraft` sees all these changes.
 */
import { type Atom, createAtom } from '@xstate/store-react'
import { type StoredDraft, TITLE_CARD_DIR } from '../../../../common/projects'
import { invokeDraftSave, joinHostPath } from '../../../client/ipcClient'
import { changeEach, withChanges } from '../../../kit/changes'
import { makeUndoHistory, type UndoHistory } from '../../../kit/undoHistory'
import { gatherLooks } from '../../../media/videoFiles'
import { saveInBackground } from '../../../project/backgroundSaves'
import { makeVideoExport, type VideoExport } from '../../../project/exportWorkflow/videoExport'
import { loadOutputNames, type OutputNames } from '../../../project/outputNames'
import { loadProjectDraft } from '../../../project/projectDraft'
import { type TitleBatch, withPast } from './titleBatch'
import { EMPTY_DRAFT, titleDraft } from './titleDraft'
import { loadTitlePictures, type TitlePictures } from './titlePictures'
import type { CaptionRunSummary, TitleState, TitleVideo } from './titleVideo'

/** The videos of a project that get titles, and what is done with them. */
export interface TitleStore extends VideoExport<TitleVideo> {
  projectDir: string
  batch: Atom<TitleBatch>
  captionProgress: Atom<TitleState['captionProgress']>
  captionSummary: Atom<CaptionRunSummary | null>
  steps: UndoHistory
  pictures: TitlePictures
  /** Of the finished videos. */
  names: OutputNames
  /** Learns anew how long a video is, or why it can't be used. */
  measure(path: string): Promise<void>
}

export async function loadTitleStore(projectDir: string): Promise<TitleStore> {
  const [draft, pictures, names] = await Promise.all([
    loadProjectDraft(projectDir, 'title', titleDraft),
    loadTitlePictures(projectDir),
    loadOutputNames(projectDir, TITLE_CARD_DIR),
  ])
  // The version is no part of the state. `keepTitleDraft` adds it again, as 2, whichever one was
  // read.
  const { version, ...stored } = draft ?? EMPTY_DRAFT
  const { designs, changed, saved } = stored
  const withPictures = pictures.restore({ designs, changed, saved })
  const batch = createAtom<TitleBatch>({ ...stored, ...withPictures })
  // The change is applied to the videos as they are at that moment, so that the progress of an
  // export doesn't overwrite a text written meanwhile.
  const videoExport = makeVideoExport<TitleVideo>(
    (change) =>
      batch.set((present) => withChanges(present, { videos: changeEach(present.videos, change) })),
    joinHostPath(projectDir, TITLE_CARD_DIR),
  )
  return {
    projectDir,
    batch,
    ...videoExport,
    captionProgress: createAtom<TitleState['captionProgress']>(null),
    captionSummary: createAtom<CaptionRunSummary | null>(null),
    steps: makeUndoHistory(batch.get, (past) => batch.set((present) => withPast(present, past))),
    pictures,
    names,
    measure: gatherLooks((learned) =>
      videoExport.changeEach((video) => {
        // Videos that nothing was learned of stay the same objects. Where no length was learned,
        // the one from before is kept.
        const look = learned.get(video.path)
        if (!look) return video
        const { fault, durationSecs = video.durationSec } = look
        return withChanges(video, { fault, durationSec: durationSecs })
      }),
    ),
  }
}

/** Saves every change, until the returned function is called. */
export function keepTitleDraft({ projectDir, batch, pictures }: TitleStore): () => void {
  // The text is made at once, not when it is stored. `toText` also notes which pictures the draft
  // refers to, and `pictures.save` relies on that later.
  const saving = batch.subscribe((latest) =>
    saveInBackground({
      projectDir,
      name: 'title',
      text: pictures.toText({ version: 2, ...latest } satisfies StoredDraft<'title'>),
      async store(dir, text) {
        // Has to come first. If it fails, the draft isn't written either, and no stored design
        // refers to a picture that isn't stored.
        await pictures.save(dir)
        await invokeDraftSave(dir, 'title', text)
      },
    }),
  )
  return () => saving.unsubscribe()
}
