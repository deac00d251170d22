import type { EditorClip } from '../../../../common/editor'
import { useWork } from '../../../project/work'
import { useBarDrag } from '../../../timeline/useBarDrag'
import { endOf } from '../document/clipTimes'
import { type ClipSide, trimClipEdge } from '../document/cutClips'
import { changeClip, type EditorDocument } from '../document/editorDocument'
import { movableClipIds, moveClips } from '../document/moveClips'
import { editorWork } from '../work/editorWork'
import { snapClips } from './snapClips'
import type { TimelinePlaces } from './timelinePlaces'

const GESTURE = 'timeline'
/** A hand that only presses moves as far. Nothing may come of that, so nothing snaps either. */
const STILL_PX = 3
/** Nothing is near enough to snap to. */
const NOWHERE = -1

/** A clip when the user took hold of it, with all others. */
interface HeldClip {
  clip: EditorClip
  document: EditorDocument
}

/** Moves clips, and drags their ends. The video is at once as it will be; all of it is one step back. */
export function useClipDrag({ pxPerSecond, trackAt, ...box }: TimelinePlaces) {
  const { actions, clock } = useWork(editorWork)

  const snap = (edges: number[], ids: string[], { document }: HeldClip) =>
    snapClips({ edges, ids }, document, clock.currentTime, pxPerSecond)

  function move(held: HeldClip, by: number, clientY: number) {
    const { clip, document } = held
    const ids = movableClipIds(document)
    const start = Math.max(0, clip.startSec + by)
    const edges = by === 0 ? [] : [start, start + clip.durationSec]
    const { shift, guide } = snap(edges, ids, held)
    const moved = Math.max(0, start + shift) - clip.startSec
    const to = { clipId: clip.id, trackId: trackAt(clientY) }
    actions.editLive(GESTURE, moveClips, ids, moved, to)
    return guide
  }

  function trim(held: HeldClip, side: ClipSide, by: number) {
    const { clip, document } = held
    const edgeOf = (one: EditorClip) => (side === 'start' ? one.startSec : endOf(one))
    const edge = edgeOf(clip) + by
    const { shift, guide } = snap(by === 0 ? [] : [edge], [clip.id], held)
    const trimmed = trimClipEdge(document, clip, side, edge + shift)
    actions.editLive(GESTURE, changeClip, clip.id, () => trimmed)
    return edgeOf(trimmed) === edge + shift ? guide : null // its file may not go as far
  }

  const { dragged, begin, handlers } = useBarDrag({
    ...box,
    drag(held: HeldClip, part, by, clientY) {
      const way = Math.abs(by) * pxPerSecond < STILL_PX ? 0 : by
      return (part === 'move' ? move(held, way, clientY) : trim(held, part, way)) ?? NOWHERE
    },
    onDragged: () => actions.endGesture(GESTURE),
    betweenLanes: true,
  })
  return {
    begin,
    handlers,
    draggedId: dragged?.times == null ? null : dragged.bar.clip.id,
    /** The time to which it snaps. */
    guideSec: dragged?.times == null || dragged.times === NOWHERE ? null : dragged.times,
  }
}
