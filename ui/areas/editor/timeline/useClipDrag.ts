import { type PointerEvent, useRef } from 'react'
import type { EditorClip } from '../../../../common/editor'
import { useWork } from '../../../project/work'
import { useBarDrag } from '../../../timeline/useBarDrag'
import { endOf } from '../document/clipTimes'
import { type ClipSide, trimClipEdge } from '../document/cutClips'
import { changeClip, type EditorDocument, isFilm, select } from '../document/editorDocument'
import { cutsOn, dropClips } from '../document/filmRow'
import { laneFor, movableClipIds, moveClips, roomBefore } from '../document/moveClips'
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

/**
 * Moves clips, and drags their ends. The video is at once as it will be, but for the films that make room for another one
 * once the user lets go. All of it is one step back.
 */
export function useClipDrag({ pxPerSecond, trackAt, ...box }: TimelinePlaces) {
  const { actions, clock } = useWork(editorWork)
  const pressed = useRef<{ clip: EditorClip; drop?: () => void; isDragged: boolean }>(null)

  const snap = (edges: number[], ids: string[], { document }: HeldClip, cuts?: number[]) =>
    snapClips({ edges, ids, cuts }, document, clock.currentTime, pxPerSecond)

  function move(held: HeldClip, by: number, clientY: number) {
    const { clip, document } = held
    const ids = movableClipIds(document)
    const start = clip.startSec + Math.max(by, -roomBefore(document, ids))
    const edges = by === 0 ? [] : [start, start + clip.durationSec]
    const to = { clipId: clip.id, trackId: trackAt(clientY) }
    const trackId = laneFor(document, { ...clip, startSec: start }, to.trackId)
    const cuts = isFilm(document, clip) ? cutsOn(document, trackId, ids) : []
    const { shift, guide } = snap(edges, ids, held, cuts)
    const moved = start + shift - clip.startSec
    actions.editLive(GESTURE, moveClips, ids, moved, to)
    if (pressed.current) {
      pressed.current.drop = () => actions.editLive(GESTURE, dropClips, ids, moved, to)
    }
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
      const isMoved = way !== 0 || trackAt(clientY) !== held.clip.trackId
      if (pressed.current) pressed.current.isDragged ||= isMoved
      return (part === 'move' ? move(held, way, clientY) : trim(held, part, way)) ?? NOWHERE
    },
    onDragged() {
      pressed.current?.drop?.()
      actions.endGesture(GESTURE)
    },
    betweenLanes: true,
  })
  return {
    begin(event: PointerEvent, held: HeldClip) {
      pressed.current = { clip: held.clip, isDragged: false }
      begin(event, held)
    },
    handlers: {
      ...handlers,
      onLostPointerCapture() {
        handlers.onLostPointerCapture()
        // Of several selected clips, the one that is just pressed is meant alone.
        if (pressed.current?.isDragged === false) actions.edit(select, [pressed.current.clip.id])
        pressed.current = null
      },
    },
    draggedId: dragged?.times == null ? null : dragged.bar.clip.id,
    /** The time to which it snaps. */
    guideSec: dragged?.times == null || dragged.times === NOWHERE ? null : dragged.times,
  }
}
