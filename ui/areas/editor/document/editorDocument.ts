import type { EditorClip, EditorTrack, MediaKind, SavedAsset } from '../../../../common/editor'
import type { VideoFault } from '../../../media/videoFiles'

/** A media file that was imported. */
export interface EditorAsset extends SavedAsset {
  /** Keeps it from being seen or heard. */
  fault?: VideoFault
}

/**
 * What the user edits. Each change is a plain function, which answers the next document, or the same one where
 * there is nothing to do.
 */
export interface EditorDocument {
  /** The lanes from top to bottom. */
  tracks: EditorTrack[]
  clips: EditorClip[]
  /** All that were ever imported, for a step back doesn't undo that. `libraryOf` has those that are there. */
  assets: EditorAsset[]
  removedAssetIds: string[]
  /** In the order in which the user has selected them. The last one is the primary clip. */
  selectedClipIds: string[]
}

/** The files that the user can put on the timeline. */
export const libraryOf = ({ assets, removedAssetIds }: EditorDocument): EditorAsset[] =>
  assets.filter(({ id }) => !removedAssetIds.includes(id))

export const findAsset = (document: EditorDocument, id: string): EditorAsset | undefined =>
  document.removedAssetIds.includes(id) ? undefined : document.assets.find((one) => one.id === id)

export const findClip = ({ clips }: EditorDocument, id: string | null): EditorClip | undefined =>
  clips.find((clip) => clip.id === id)

export const findTrack = (
  { tracks }: Pick<EditorDocument, 'tracks'>,
  id: string,
): EditorTrack | undefined => tracks.find((track) => track.id === id)

/** The clip that was selected last: the one that the inspector shows. */
export const primaryClip = (document: EditorDocument): EditorClip | undefined =>
  findClip(document, document.selectedClipIds.at(-1) ?? null)

export const isLocked = (document: EditorDocument, { trackId }: EditorClip): boolean =>
  findTrack(document, trackId)?.locked ?? false

/** By its file, not its lane: the sound that was detached from a video is one too, as is a clip without a file. */
export const clipKind = (document: EditorDocument, clip: EditorClip): ClipKind =>
  (clip.text && 'text') ||
  (clip.shape && 'shape') ||
  (findAsset(document, clip.assetId)?.kind ?? 'video')

export type ClipKind = MediaKind | 'text' | 'shape'

/** Whether a clip is a text or a shape. */
export const isOverlay = ({ text, shape }: EditorClip): boolean => Boolean(text ?? shape)

/** Whether a clip is seen: the sound that was detached from a video is not. */
export const isVisualClip = (document: Pick<EditorDocument, 'tracks'>, clip: EditorClip): boolean =>
  isOverlay(clip) || findTrack(document, clip.trackId)?.kind === 'visual'

/** Whether a clip is a film or a photo that is seen. */
export const isFilm = (document: Pick<EditorDocument, 'tracks'>, clip: EditorClip): boolean =>
  !isOverlay(clip) && isVisualClip(document, clip)

/** What there is to change of a clip: nothing of one that has lost its file, and only the sound of a detached one. */
export function changeableKind(document: EditorDocument, clip: EditorClip): ClipKind | undefined {
  if (!clip.text && !clip.shape && !findAsset(document, clip.assetId)) return
  return isVisualClip(document, clip) ? clipKind(document, clip) : 'audio'
}

/** Whether a file is there, and can be read. */
export const isUsable = ({ filePath, fault }: EditorAsset): boolean => Boolean(filePath) && !fault

/** Whether a file isn't where it was. */
export const isLost = ({ filePath, fault }: EditorAsset): boolean =>
  !filePath || fault === 'FILE_GONE'

/** Whether a file has times of its own, as a picture has not. */
export const isTimedAsset = (asset: SavedAsset | undefined): asset is SavedAsset =>
  asset !== undefined && asset.kind !== 'image'

/** With one clip changed. */
export const changeClip = (
  document: EditorDocument,
  id: string,
  change: (clip: EditorClip) => EditorClip,
): EditorDocument => ({
  ...document,
  clips: document.clips.map((clip) => (clip.id === id ? change(clip) : clip)),
})

export const select = (document: EditorDocument, ids: string[]): EditorDocument => ({
  ...document,
  selectedClipIds: ids,
})

/** Adds a clip to those that are selected, or takes it away from them. */
export const toggleSelected = (document: EditorDocument, id: string): EditorDocument => {
  const { selectedClipIds } = document
  const others = selectedClipIds.filter((selected) => selected !== id)
  return select(document, others.length < selectedClipIds.length ? others : [...others, id])
}
