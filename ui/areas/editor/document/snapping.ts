import type { EditorClip } from '../../../../common/editor'
import { endOf } from './clipTimes'

/** The times to which what is dragged snaps: the start, the playhead, and where other clips begin and end. */
export const snapTimes = (clips: EditorClip[], draggedIds: string[], playheadSec: number) => [
  ...[0, playheadSec],
  ...clips
    .filter(({ id }) => !draggedIds.includes(id))
    .flatMap((clip) => [clip.startSec, endOf(clip)]),
]

export interface Snap {
  /** How much further the edges go, in seconds. */
  shift: number
  /** What they snap to. */
  guide: number | null
}

/** The nearest of these times within reach; of those that are as near, the one that stands first. */
export function snapEdges(edges: number[], times: number[], reachSec: number): Snap {
  let best: Snap = { shift: 0, guide: null }
  let nearest = reachSec
  for (const edge of edges) {
    for (const time of times) {
      const distance = Math.abs(time - edge)
      if (distance > nearest || (distance === nearest && best.guide !== null)) continue
      best = { shift: time - edge, guide: time }
      nearest = distance
    }
  }
  return best
}
