import { createContext, useContext } from 'react'

interface ClipSelection {
  /** Of the selected text in time; null while there is none. */
  clipId: string | null
  /** Selects one in place of whatever was selected. */
  selectClip(id: string): void
  /** Shows its settings as well. */
  pickClip(id: string): void
  /** Shows all texts of the video. */
  showTexts(): void
}

export const ClipSelectionContext = createContext<ClipSelection | null>(null)

export function useClipSelection(): ClipSelection {
  const selection = useContext(ClipSelectionContext)
  if (!selection) throw new Error('Texts in time are selected in the editor of titles.')
  return selection
}
