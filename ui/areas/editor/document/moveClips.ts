import type { EditorClip } from '../../../../common/editor'
import { type EditorDocument, findTrack, isLocked } from './editorDocument'

/** Of the selected clips, those that the user can move. */
export const movableClipIds = (document: EditorDocument): string[] =>
  document.clips
    .filter((clip) => document.selectedClipIds.includes(clip.id) && !isLocked(document, clip))
    .map(({ id }) => id)

/** Moves these clips by so many seconds, and one of them to another lane if that takes it in. */
export function moveClips(
  document: EditorDocument,
  ids: string[],
  bySec: number,
  to?: { clipId: string; trackId: string | undefined },
): EditorDocument {
  const move = (clip: EditorClip): EditorClip => ({
    ...clip,
    startSec: Math.max(0, clip.startSec + bySec),
    ...(clip.id === to?.clipId && { trackId: laneFor(document, clip, to.trackId) }),
  })
  return {
    ...document,
    clips: document.clips.map((clip) => (ids.includes(clip.id) ? move(clip) : clip)),
  }
}

function laneFor(document: EditorDocument, { trackId }: EditorClip, wantedId = trackId): string {
  const wanted = findTrack(document, wantedId)
  const isFit = wanted?.kind === findTrack(document, trackId)?.kind && !wanted?.locked
  return isFit ? wantedId : trackId
}
