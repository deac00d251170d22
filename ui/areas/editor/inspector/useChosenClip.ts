import type { EditorClip } from '../../../../common/editor'
import { type ClipKind, changeableKind, primaryClip } from '../document/editorDocument'
import { useEditorDocument } from '../work/editorWork'

export interface ChosenClip {
  clip: EditorClip
  kind: ClipKind
}

/** The clip that the user changes: the one that was selected last. */
export function useChosenClip(): ChosenClip | null {
  const clip = useEditorDocument(primaryClip)
  const kind = useEditorDocument((document) => clip && changeableKind(document, clip))
  return clip && kind ? { clip, kind } : null
}
