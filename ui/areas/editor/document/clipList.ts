import type { EditorClip, EditorTrack } from '../../../../common/editor'
import { commonSec, endOf, SAME_SEC, timelineEndSec } from './clipTimes'
import {
  changeClip,
  type EditorAsset,
  type EditorDocument,
  findAsset,
  findClip,
  findTrack,
  isLocked,
  isOverlay,
  isVisualClip,
  select,
} from './editorDocument'
import { pickFilmLane, pickOverlayLane, pickSoundLane } from './tracks'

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
export function copyBehind(document: EditorDocument, ids: string[]): EditorDocument {
  const copies = unlocked(document, ids).map((clip) => ({
    ...clip,
    id: crypto.randomUUID(),
    startSec: endOf(clip),
  }))
  return copies.length > 0 ? withNewClips(document, copies) : document
}

const pictureLaneFor = (clip: EditorClip) => (isOverlay(clip) ? pickOverlayLane : pickFilmLane)

/**
 * Gives clips that have come to lie on others a free lane, for no click gets to what is beneath. Those that only reach
 * over less than a share of each other stay.
 */
export function layApart(
  before: EditorDocument,
  after: EditorDocument,
  moved: EditorClip[],
  share = 0,
): EditorDocument {
  const earlier = new Map(before.clips.map((clip) => [clip.id, clip]))
  /** For how long they are in each other's way. */
  const metSec = (one: EditorClip | undefined, other: EditorClip | undefined) =>
    one && one.trackId === other?.trackId ? commonSec(one, other) : 0

  let next = after
  for (const { id } of moved) {
    const clip = findClip(next, id)
    const isOnOther = next.clips.some((other) => {
      const sec = other.id === id ? 0 : metSec(clip, other)
      if (!clip || sec <= share * Math.min(clip.durationSec, other.durationSec)) return false
      return sec > metSec(earlier.get(id), earlier.get(other.id)) + SAME_SEC
    })
    if (!clip || !isOnOther) continue
    const { tracks, trackId } = isVisualClip(next, clip)
      ? pictureLaneFor(clip)(next, clip)
      : pickSoundLane(next, clip, { muted: findTrack(next, clip.trackId)?.muted })
    next = changeClip({ ...next, tracks }, id, (own) => ({ ...own, trackId }))
  }
  return next
}

/** Its time counts from the first clip that was copied with it. */
export interface CopiedClip {
  clip: EditorClip
  laneKind: EditorTrack['kind']
  /** None for texts and shapes. */
  file?: EditorAsset
}

/** From the lowest lane to the highest. */
export function copiesOf(document: EditorDocument, ids: string[]): CopiedClip[] {
  const copied = document.tracks
    .toReversed()
    .flatMap((track) =>
      document.clips
        .filter(({ id, trackId }) => trackId === track.id && ids.includes(id))
        .map((clip) => ({ clip, laneKind: track.kind, file: findAsset(document, clip.assetId) })),
    )
  const first = Math.min(...copied.map(({ clip }) => clip.startSec))
  return copied.map(({ clip, ...other }) => ({
    ...other,
    clip: { ...clip, startSec: clip.startSec - first },
  }))
}

/** One that was copied into another project keeps its id there. */
const findSame = (assets: EditorAsset[], { id, filePath }: EditorAsset) =>
  assets.find((one) => one.id === id) ??
  assets.find((one) => filePath !== null && one.filePath === filePath)

/** The files of copied clips that a document has never had. */
export function filesToAdd({ assets }: EditorDocument, copied: CopiedClip[]): EditorAsset[] {
  const files = copied.flatMap(({ file }) => file ?? [])
  return [...new Map(files.map((file) => [file.id, file])).values()].filter(
    (file) => !findSame(assets, file),
  )
}

/** Pastes clips with their files, also those that the user has removed since. */
export function pasteWithFiles(
  document: EditorDocument,
  copied: CopiedClip[],
  sec: number,
): EditorDocument {
  const own = copied.map((one) => {
    const file = one.file && findSame(document.assets, one.file)
    return file ? { ...one, clip: { ...one.clip, assetId: file.id } } : one
  })
  const used = own.map(({ clip }) => clip.assetId)
  const removedAssetIds = document.removedAssetIds.filter((id) => !used.includes(id))
  return pasteClips({ ...document, removedAssetIds }, own, sec)
}

/** What was on one lane stays together, but for texts and films, which have lanes of their own. */
const groupOf = ({ clip }: CopiedClip) => `${clip.trackId} ${isOverlay(clip)}`

/** Leaves out what has no file here. Clips whose lane isn't here hide nothing on another. */
export function pasteClips(
  document: EditorDocument,
  copied: CopiedClip[],
  sec: number,
): EditorDocument {
  let { tracks } = document
  const pasted: EditorClip[] = []
  const usable = copied.filter(({ clip }) => isOverlay(clip) || findAsset(document, clip.assetId))
  const groups = new Map(usable.map((one) => [groupOf(one), one]))
  for (const [group, { clip, laneKind }] of groups) {
    const copies = usable
      .filter((one) => groupOf(one) === group)
      .map((one) => ({ ...one.clip, id: crypto.randomUUID(), startSec: sec + one.clip.startSec }))
    const isOpen = tracks.some(({ id, locked }) => id === clip.trackId && !locked)
    const lanes = { tracks, clips: [...document.clips, ...pasted] }
    const pickLane = () =>
      laneKind === 'audio'
        ? pickSoundLane(lanes, spanOf(copies), { newOne: 'above' })
        : pictureLaneFor(clip)(lanes, spanOf(copies))
    const place = isOpen ? { tracks, trackId: clip.trackId } : pickLane()
    tracks = place.tracks
    pasted.push(...copies.map((copy) => ({ ...copy, trackId: place.trackId })))
  }
  return pasted.length > 0 ? withNewClips({ ...document, tracks }, pasted) : document
}

function spanOf(clips: EditorClip[]) {
  const startSec = Math.min(...clips.map((clip) => clip.startSec))
  return { startSec, durationSec: timelineEndSec(clips) - startSec }
}
