import type { EditorClip } from '../../../../common/editor'
import { type EditorDocument, findTrack, isLocked } from './editorDocument'

/** Those that go along when this one is moved: all that are selected with it, but for locked ones. */
export const clipsMovedWith = (document: EditorDocument, clipId: string): string[] =>
  document.clips
    .filter(({ id }) => id === clipId || document.selectedClipIds.includes(id))
    .filter((clip) => !isLocked(document, clip))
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
