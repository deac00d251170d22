import { createContext, useContext, useMemo, useState } from 'react'

interface ClipSelection {
  /** Of the selected text in time; null while there is none. */
  clipId: string | null
  /** A new one whenever a text is selected, also the same one again. */
  choice: object | null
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

/** For the editor: a text in time takes the place of selected layers, and is forgotten for others. */
export function useSelectedClip(
  selectLayers: (ids: string[]) => void,
  showSection: (section: 'style' | 'texts') => void,
) {
  const [choice, setChoice] = useState<{ id: string } | null>(null)
  // Many texts are drawn anew only where they have changed, so these stay the same.
  const actions = useMemo(() => {
    function selectClip(id: string) {
      selectLayers([])
      setChoice({ id })
    }
    return {
      selectClip,
      pickClip(id: string) {
        selectClip(id)
        showSection('style')
      },
      showTexts: () => showSection('texts'),
    }
  }, [selectLayers, showSection])
  const selection = useMemo(
    () => ({ clipId: choice?.id ?? null, choice, ...actions }),
    [choice, actions],
  )
  return { selection, forget: () => setChoice(null) }
}
