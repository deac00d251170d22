import type { EditorClip, EditorTrack } from '../../../../common/editor'
import { endOf } from './clipTimes'
import { type EditorDocument, findAsset, findTrack, isLocked, select } from './editorDocument'
import { placeOn } from './tracks'

export const withNewClips = (document: EditorDocument, added: EditorClip[]): EditorDocument =>
  select(
    { ...document, clips: [...document.clips, ...added] },
    added.map(({ id }) => id),
  )

/** Of these clips, those that the user may remove or double. */
const unlocked = (document: EditorDocument, ids: string[]) =>
  document.clips.filter((clip) => ids.includes(clip.id) && !isLocked(document, clip))

export const selectAllClips = (document: EditorDocument): EditorDocument =>
  select(
    document,
    document.clips.filter((clip) => !isLocked(document, clip)).map(({ id }) => id),
  )

export function deleteClips(document: EditorDocument, ids: string[]): EditorDocument {
  const removed = unlocked(document, ids)
  if (removed.length === 0) return document
  return { ...document, clips: document.clips.filter((clip) => !removed.includes(clip)) }
}

/** Each copy follows its clip, whatever is there already. */
export function duplicateClips(document: EditorDocument, ids: string[]): EditorDocument {
  const copies = unlocked(document, ids).map((clip) => ({
    ...clip,
    ...{ id: crypto.randomUUID(), startSec: endOf(clip) },
  }))
  return copies.length > 0 ? withNewClips(document, copies) : document
}

/** Its time counts from the first clip that was copied with it. */
export interface CopiedClip {
  clip: EditorClip
  laneKind: EditorTrack['kind']
}

export function copiesOf(document: EditorDocument, ids: string[]): CopiedClip[] {
  const clips = document.clips.filter(({ id }) => ids.includes(id))
  const first = Math.min(...clips.map(({ startSec }) => startSec))
  return clips.map((clip) => ({
    clip: { ...clip, startSec: clip.startSec - first },
    laneKind: findTrack(document, clip.trackId)?.kind ?? 'visual',
  }))
}

/** Leaves out what was copied in another project, or has lost its file since. */
export function pasteClips(
  document: EditorDocument,
  copied: CopiedClip[],
  sec: number,
): EditorDocument {
  let { tracks } = document
  const pasted = copied
    .filter(({ clip }) => clip.text || clip.shape || findAsset(document, clip.assetId))
    .map(({ clip, laneKind }) => {
      const place = placeOn(tracks, laneKind, clip.trackId)
      tracks = place.tracks
      return {
        ...clip,
        ...{ id: crypto.randomUUID(), trackId: place.trackId, startSec: sec + clip.startSec },
      }
    })
  return pasted.length > 0 ? withNewClips({ ...document, tracks }, pasted) : document
}
