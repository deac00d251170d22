import { useState } from 'react'
import type { ScenePlayer } from './useScenePlayer'

/** In seconds past the start of a part, so that its own first picture is shown. */
const FOCUS_OFFSET = 0.01

/** Which part is selected on the timeline, and which one is edited on its own. */
export function usePartSelection({ segments, seek }: ScenePlayer) {
  const [selected, setSelected] = useState<number | null>(null)
  const [editing, setEditing] = useState<number | null>(null)

  function seekToPart(index: number) {
    const part = segments[index]
    if (part) seek(part.start + FOCUS_OFFSET)
  }

  return {
    selectedIndex:
      selected === null || segments.length === 0 ? null : Math.min(selected, segments.length - 1),
    /** Null when that part is gone. */
    editingIndex: editing !== null && editing < segments.length ? editing : null,
    setSelected,
    handleFocusSegment(index: number) {
      setSelected(index)
      seekToPart(index)
    },
    /** Null goes back to the whole video. */
    handleEditSegment(index: number | null) {
      setEditing(index)
      if (index !== null) seekToPart(index)
    },
  }
}
