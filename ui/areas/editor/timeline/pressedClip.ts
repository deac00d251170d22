import type { SyntheticEvent } from 'react'
import { type EditorDocument, findClip } from '../document/editorDocument'

/** The clip that the pointer or the keyboard is on. */
export function pressedClip({ target }: SyntheticEvent, document: EditorDocument) {
  const block = (target as Element).closest<HTMLElement>('[data-clip]')
  return findClip(document, block?.dataset.clip ?? null)
}
