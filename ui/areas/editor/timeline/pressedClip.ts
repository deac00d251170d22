import type { MouseEvent } from 'react'
import { type EditorDocument, findClip } from '../document/editorDocument'

/** The clip that the pointer is on. */
export function pressedClip({ target }: MouseEvent, document: EditorDocument) {
  const block = (target as Element).closest<HTMLElement>('[data-clip]')
  return findClip(document, block?.dataset.clip ?? null)
}
