import type { EditorClip } from '../../../../common/editor'
import { type Snap, snapEdges, snapTimes } from '../document/snapping'
import { isSnapping } from '../work/editorView'

const SNAP_PX = 8

interface Dragged {
  /** Where it would begin and end, in seconds. */
  edges: number[]
  /** Its own times are none that it snaps to. */
  ids: string[]
}

/** Where what is dragged among these clips would be, if the user wants it to snap. */
export function snapClips(
  { edges, ids }: Dragged,
  { clips }: { clips: EditorClip[] },
  playheadSec: number,
  pxPerSecond: number,
): Snap {
  const times = isSnapping.get() ? snapTimes(clips, ids, playheadSec) : []
  return snapEdges(edges, times, SNAP_PX / pxPerSecond)
}
