import { type Atom, createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import { type ProjectWork, type RunningWork, useWork } from '../../../project/work'
import { copiesOf, deleteClips, pasteClips } from '../document/clipList'
import type { EditorDocument } from '../document/editorDocument'
import { createTrack } from '../document/tracks'
import { type DocumentSteps, makeDocumentSteps } from './documentSteps'
import { clipboard } from './editorClipboard'
import { EditorClock } from './editorClock'

export interface EditorWork extends RunningWork {
  document: ReadonlyAtom<EditorDocument>
  /** The title of the video, which is no part of the steps back. */
  projectName: Atom<string>
  canUndo: ReadonlyAtom<boolean>
  canRedo: ReadonlyAtom<boolean>
  clock: EditorClock
  actions: EditorActions
}

export interface EditorActions
  extends Pick<DocumentSteps, 'edit' | 'editLive' | 'endGesture' | 'undo' | 'redo'> {
  copy(clipIds: string[]): void
  cut(clipIds: string[]): void
  /** At the playhead. */
  paste(): void
}

/** The video that the user edits in a project, whatever screen they are on. */
export const editorWork: ProjectWork<EditorWork> = {
  lossKey: 'videoEditor.exportDialog.stops',
  async start() {
    const document = createAtom(emptyDocument())
    const clock = new EditorClock()
    const { canUndo, canRedo, ...steps } = makeDocumentSteps(document)
    const copy = (clipIds: string[]) => {
      const copied = copiesOf(document.get(), clipIds)
      if (copied.length > 0) clipboard.set(copied)
    }
    return {
      ...{ document, projectName: createAtom(''), canUndo, canRedo, clock },
      actions: {
        ...steps,
        copy,
        cut(clipIds) {
          copy(clipIds)
          steps.edit(deleteClips, clipIds)
        },
        paste: () => steps.edit(pasteClips, clipboard.get(), clock.currentTime),
      },
      phase: createAtom(() => 'idle' as const),
      stop() {
        clock.pause()
      },
    }
  },
}

const emptyDocument = (): EditorDocument => ({
  ...{ tracks: [createTrack('visual', 1)], clips: [] },
  ...{ assets: [], removedAssetIds: [], selectedClipIds: [] },
})

/** What a screen shows of the document; it is drawn anew only when that changes. */
export const useEditorDocument = <Value>(
  select: (document: EditorDocument) => Value,
  isSame?: (one: Value, other: Value) => boolean,
): Value => useAtom(useWork(editorWork).document, select, isSame)
