import { useState } from 'react'
import { contains, middle, type SceneSegment } from '../../../../common/scenes/edits'
import type { ScenePlayer } from './useScenePlayer'

/** In seconds past the start of a part, so that its own first picture is shown. */
const FOCUS_OFFSET = 0.01

/** Which part is selected on the timeline, and which one is edited on its own. */
export function usePartSelection({ segments, seek }: Pick<ScenePlayer, 'segments' | 'seek'>) {
  const [selectedIndex, setSelected] = usePartIndex(segments)
  const [editingIndex, setEditing] = usePartIndex(segments)

  function seekToPart(index: number) {
    const part = segments[index]
    if (part) seek(part.start + FOCUS_OFFSET)
  }

  return {
    /** Null when that part is gone, as is `editingIndex`. */
    selectedIndex,
    editingIndex,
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

/** The number of a part, which follows it when there are more or fewer parts before it. */
function usePartIndex(segments: SceneSegment[]) {
  const count = segments.length
  const [chosen, setChosen] = useState<{ index: number; time: number; count: number } | null>(null)

  function choose(index: number | null) {
    const part = index === null ? undefined : segments[index]
    setChosen(part && index !== null ? { index, time: middle(part), count } : null)
  }

  const index =
    chosen && chosen.count !== count
      ? segments.findIndex((part) => contains(part, chosen.time))
      : (chosen?.index ?? -1)
  const part = segments[index]
  const isSame = chosen?.count === count && part && chosen.time === middle(part)
  if (chosen && !isSame) choose(index)
  return [part ? index : null, choose] as const
}
