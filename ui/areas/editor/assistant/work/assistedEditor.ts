import type { ReadonlyAtom } from '@xstate/store-react'
import type { EditorDocument } from '../../document/editorDocument'
import type { DocumentSteps } from '../../work/documentSteps'

/** What the assistant has of the editor that it works for. */
export interface AssistedEditor {
  document: ReadonlyAtom<EditorDocument>
  clock: { currentTime: number }
  edit: DocumentSteps['edit']
  /** Something came of what the user has asked for. */
  onOutcome(): void
}
