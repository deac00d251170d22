import type { EditorClip } from '../../../../common/editor'
import {
  type EditorDocument,
  findTrack,
  isFilm,
  isLocked,
  isOverlay,
  isVisualClip,
} from './editorDocument'
import { laneHasOverlap } from './tracks'

/** Of the selected clips, those that the user can move. */
export const movableClipIds = (document: EditorDocument): string[] =>
  document.clips
    .filter((clip) => document.selectedClipIds.includes(clip.id) && !isLocked(document, clip))
    .map(({ id }) => id)

/** How far these clips can be moved to the left, until the first of them stands at the very beginning. */
export const roomBefore = ({ clips }: EditorDocument, ids: string[]): number =>
  Math.min(...clips.filter(({ id }) => ids.includes(id)).map(({ startSec }) => startSec))

/** Moves these clips by so many seconds, and one of them to another lane if that takes it in. */
export function moveClips(
  document: EditorDocument,
  ids: string[],
  bySec: number,
  to?: { clipId: string; trackId: string | undefined },
): EditorDocument {
  const by = Math.max(bySec, -roomBefore(document, ids))
  function move(clip: EditorClip): EditorClip {
    const moved = { ...clip, startSec: clip.startSec + by }
    return clip.id === to?.clipId
      ? { ...moved, trackId: laneFor(document, moved, to.trackId) }
      : moved
  }
  return {
    ...document,
    clips: document.clips.map((clip) => (ids.includes(clip.id) ? move(clip) : clip)),
  }
}

/** The wanted lane if that takes a clip in, or else its own. Among films, a text would hide them. */
export function laneFor(
  document: EditorDocument,
  clip: EditorClip,
  wantedId = clip.trackId,
): string {
  const wanted = findTrack(document, wantedId)
  const others = document.clips.filter(({ id }) => id !== clip.id)
  const isHiding = isOverlay(clip)
    ? others.some((other) => other.trackId === wantedId && isFilm(document, other))
    : isVisualClip(document, clip) && laneHasOverlap(others.filter(isOverlay), wantedId, clip)
  const isFit = wanted?.kind === findTrack(document, clip.trackId)?.kind && !wanted?.locked
  return isFit && !isHiding ? wantedId : clip.trackId
}
