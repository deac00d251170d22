import type { Atom, ReadonlyAtom } from '@xstate/store-react'
import { makeUndoHistory } from '../../../kit/undoHistory'
import type { EditorDocument } from '../document/editorDocument'

const MAX_STEPS = 50

/** A change to the document, with all that it needs to know. */
export type Operation<Args extends unknown[]> = (
  document: EditorDocument,
  ...args: Args
) => EditorDocument

export interface DocumentSteps {
  canUndo: ReadonlyAtom<boolean>
  canRedo: ReadonlyAtom<boolean>
  /** One step back, or none where only the selection changes. */
  edit<Args extends unknown[]>(operation: Operation<Args>, ...args: Args): void
  /**
   * One of many changes in one go, as by a slider or by typing, which are one step back in all. Each begins with
   * the document as it was before the first of them, so say where something goes, not how far.
   */
  editLive<Args extends unknown[]>(gesture: string, operation: Operation<Args>, ...args: Args): void
  /** The user has let go. Any other step ends a gesture too. */
  endGesture(gesture: string): void
  undo(): void
  redo(): void
}

type Snapshot = Pick<EditorDocument, 'tracks' | 'clips' | 'removedAssetIds'>

const snapshotOf = ({ tracks, clips, removedAssetIds }: EditorDocument): Snapshot => ({
  tracks,
  clips,
  removedAssetIds,
})

const isSameList = (one: unknown[], other: unknown[]) =>
  one.length === other.length &&
  one.every(
    (item, index) => item === other[index] || JSON.stringify(item) === JSON.stringify(other[index]),
  )

const isSame = (one: Snapshot, other: Snapshot) =>
  isSameList(one.tracks, other.tracks) &&
  isSameList(one.clips, other.clips) &&
  isSameList(one.removedAssetIds, other.removedAssetIds)

/** What is gone is not selected either. */
function withLastingSelection(document: EditorDocument): EditorDocument {
  const { clips, selectedClipIds } = document
  const lasting = selectedClipIds.filter((id) => clips.some((clip) => clip.id === id))
  return lasting.length === selectedClipIds.length
    ? document
    : { ...document, selectedClipIds: lasting }
}

/** `onStep` is told of each step, and of a gesture once it has ended. */
export function makeDocumentSteps(
  document: Atom<EditorDocument>,
  onStep = () => {},
): DocumentSteps {
  const show = (next: EditorDocument) => document.set(withLastingSelection(next))
  const { canUndo, canRedo, ...steps } = makeUndoHistory(
    () => snapshotOf(document.get()),
    (snapshot) => show({ ...document.get(), ...snapshot }),
    MAX_STEPS,
  )
  let open: { gesture: string; before: Snapshot; forget(): void } | null = null

  const endOpen = () => {
    if (open && isSame(open.before, document.get())) open.forget()
    open = null
  }
  return {
    canUndo,
    canRedo,
    edit(operation, ...args) {
      const next = operation(document.get(), ...args)
      if (!isSame(document.get(), next)) {
        endOpen()
        steps.recordAlone()
      }
      show(next)
      onStep()
    },
    editLive(gesture, operation, ...args) {
      if (open?.gesture !== gesture) {
        endOpen()
        open = { gesture, before: snapshotOf(document.get()), forget: steps.recordAlone() }
      }
      show(operation({ ...document.get(), ...open.before }, ...args))
    },
    endGesture(gesture) {
      if (open?.gesture !== gesture) return
      endOpen()
      onStep()
    },
    undo() {
      endOpen()
      steps.undo()
      onStep()
    },
    redo() {
      endOpen()
      steps.redo()
      onStep()
    },
  }
}
