import { useState } from 'react'
import { contains, middle, type SceneSegment } from '../../../../common/scenes/edits'
import type { ScenePlayer } from './useScenePlayer'

/** In seconds past the start of a part, so that its own first picture is shown. */
const FOCUS_OFFSET = 0.01

interface Selection extends Pick<ScenePlayer, 'segments' | 'segmentIndex' | 'seek'> {
  /** Else the only part is the whole video. */
  hasParts: boolean
}

/** Which part is selected, and whether the tools change that alone or the whole video. */
export function usePartSelection({ segments, segmentIndex, hasParts, seek }: Selection) {
  const [selectedIndex, setSelected] = usePartIndex(segments)
  const [isOnItsOwn, setOnItsOwn] = useState(false)
  if (isOnItsOwn && (selectedIndex === null || !hasParts)) setOnItsOwn(false) // that part is gone

  function handleFocusSegment(index: number) {
    setSelected(index)
    const part = segments[index]
    if (part) seek(part.start + FOCUS_OFFSET)
  }

  return {
    /** Null when that part is gone. */
    selectedIndex,
    /** The selected part if it is edited on its own; null for the whole video. */
    editingIndex: isOnItsOwn ? selectedIndex : null,
    setSelected,
    handleFocusSegment,
    /** Null goes back to the whole video. */
    handleEditSegment(index: number | null) {
      setOnItsOwn(index !== null)
      if (index === null) return
      if (index === segmentIndex) setSelected(index)
      else handleFocusSegment(index)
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
