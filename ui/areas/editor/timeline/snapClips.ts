import type { EditorClip } from '../../../../common/editor'
import { type Snap, snapEdges, snapTimes } from '../document/snapping'
import { isSnapping } from '../work/editorView'

const SNAP_PX = 8

interface Dragged {
  /** Where it would begin and end, in seconds. */
  edges: number[]
  /** Its own times are none that it snaps to. */
  ids: string[]
  /** Where a film can go in between others; it begins there rather than anywhere else. */
  cuts?: number[]
}

/** Where what is dragged among these clips would be, if the user wants it to snap. */
export function snapClips(
  { edges, ids, cuts = [] }: Dragged,
  { clips }: { clips: EditorClip[] },
  playheadSec: number,
  pxPerSecond: number,
): Snap {
  if (!isSnapping.get()) return { shift: 0, guide: null }
  const reach = SNAP_PX / pxPerSecond
  const toCut = snapEdges(edges.slice(0, 1), cuts, reach)
  return toCut.guide === null ? snapEdges(edges, snapTimes(clips, ids, playheadSec), reach) : toCut
}
