import type { EditorClip, EditorTrack } from '../../../../../common/editor'
import {
  changeClip,
  type EditorDocument,
  findTrack,
  isVisualClip,
} from '../../document/editorDocument'
import { closeGapsOnTrack, laneHasOverlap, nextTrack } from '../../document/tracks'

/** Draws a clip over all others, or below them; null where it is there already. */
export function moveToLayer(
  document: EditorDocument,
  clip: EditorClip,
  to: 'front' | 'back',
): EditorDocument | null {
  if (!isVisualClip(document, clip)) return null // the sound of a video must not be seen
  const { tracks, clips } = document
  const lanes = tracks.filter(({ kind }) => kind === 'visual')
  const outermost = to === 'front' ? lanes[0] : lanes.at(-1)
  const isThere = outermost?.id === clip.trackId
  if (isThere && clips.every((other) => other === clip || other.trackId !== clip.trackId)) {
    return null
  }
  const isFree =
    outermost && !isThere && !outermost.locked && !laneHasOverlap(clips, outermost.id, clip)
  const track = isFree ? outermost : nextTrack(tracks, 'visual')
  const moved = changeClip(document, clip.id, (own) => ({ ...own, trackId: track.id }))
  return isFree ? moved : { ...moved, tracks: withOutermost(tracks, track, to) }
}

function withOutermost(tracks: EditorTrack[], track: EditorTrack, to: 'front' | 'back') {
  const lowest = tracks.findLastIndex(({ kind }) => kind === 'visual')
  return tracks.toSpliced(to === 'front' ? 0 : lowest + 1, 0, track)
}

/** On one lane, or on all where several clips may follow each other; null where that is none. */
export function closeGaps(document: EditorDocument, trackId?: string): EditorDocument | null {
  const clipsOn = (id: string) => document.clips.filter((clip) => clip.trackId === id)
  const isRow = (clips: EditorClip[]) =>
    clips.length > 1 && clips.every(({ text, shape }) => !text && !shape)
  const lanes = trackId
    ? [findTrack(document, trackId)]
    : document.tracks.filter(({ id }) => isRow(clipsOn(id)))
  const open = lanes.flatMap((lane) => (lane && !lane.locked ? lane.id : []))
  if (open.length === 0) return null
  return open.reduce((next, id) => {
    const firstSec = Math.min(...clipsOn(id).map(({ startSec }) => startSec))
    return closeGapsOnTrack(next, id, firstSec)
  }, document)
}
