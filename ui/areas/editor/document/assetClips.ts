import { DEFAULT_CLIP_TRANSFORM, type EditorClip } from '../../../../common/editor'
import { withNewClips } from './clipList'
import { endOf, laneEndSec, SAME_SEC, timelineEndSec } from './clipTimes'
import {
  changeClip,
  type EditorAsset,
  type EditorDocument,
  findAsset,
  findClip,
  isFilm,
  isOverlay,
  isVisualClip,
} from './editorDocument'
import { soundKindOf } from './sounds'
import { laneHasOverlap, liftOverlays, nextTrack, pickFilmLane, placeOn } from './tracks'

const laneKindOf = (asset: EditorAsset) => (asset.kind === 'audio' ? 'audio' : 'visual')

/** A time on a lane. */
export interface ClipPlace {
  trackId: string | undefined
  sec: number
}

/** Behind the last film, on its lane. */
function behindFilms(document: EditorDocument, durationSec: number) {
  const films = document.clips.filter((clip) => isFilm(document, clip))
  const startSec = timelineEndSec(films)
  const last = films.filter((clip) => endOf(clip) > startSec - SAME_SEC)
  const lane = document.tracks.findLast(
    ({ id, locked }) => !locked && last.some(({ trackId }) => trackId === id),
  )
  const span = { startSec, durationSec }
  if (!lane) return { ...pickFilmLane(document, span), startSec }
  return { tracks: document.tracks, trackId: lane.id, startSec }
}

/** Voices follow each other, and so do songs: music plays while somebody speaks, not after that. */
function behindSounds(document: EditorDocument, asset: EditorAsset) {
  const { tracks, clips } = document
  const isOther = ({ assetId }: EditorClip) => {
    const file = findAsset(document, assetId)
    return file !== undefined && soundKindOf(file) !== soundKindOf(asset)
  }
  const open = tracks.filter(({ kind, locked }) => kind === 'audio' && !locked)
  const lane = open.find(({ id }) => !clips.some((clip) => clip.trackId === id && isOther(clip)))
  if (open.length > 0 && !lane) {
    const added = nextTrack(tracks, 'audio')
    return { tracks: [...tracks, added], trackId: added.id, startSec: 0 }
  }
  const place = placeOn(tracks, 'audio', lane?.id)
  return { ...place, startSec: laneEndSec(clips, place.trackId) }
}

/** On the wanted lane if that takes it in. A film that is dropped on texts goes below them. */
function placeAt(document: EditorDocument, asset: EditorAsset, { trackId, sec }: ClipPlace) {
  const span = { startSec: Math.max(0, sec), durationSec: asset.durationSec }
  const place = placeOn(document.tracks, laneKindOf(asset), trackId)
  const isOnTexts = laneHasOverlap(document.clips.filter(isOverlay), place.trackId, span)
  return { ...(isOnTexts ? pickFilmLane(document, span) : place), startSec: span.startSec }
}

/** Shows a file: on this lane from this time on, or else behind all others of its kind. */
export function addAssetClip(
  document: EditorDocument,
  assetId: string,
  at?: ClipPlace,
): EditorDocument {
  const asset = findAsset(document, assetId)
  if (!asset) return document
  const behind = () =>
    asset.kind === 'audio'
      ? behindSounds(document, asset)
      : behindFilms(document, asset.durationSec)
  const { tracks, trackId, startSec } = at ? placeAt(document, asset, at) : behind()
  const clip: EditorClip = {
    id: crypto.randomUUID(),
    trackId,
    assetId,
    startSec,
    durationSec: asset.durationSec,
    inSec: 0,
    outSec: asset.durationSec,
    transform: DEFAULT_CLIP_TRANSFORM,
    volume: 1,
    speed: 1,
    fadeInSec: 0,
    fadeOutSec: 0,
  }
  const placed = { ...document, tracks }
  return withNewClips(at ? placed : liftOverlays(placed, clip), [clip])
}

/** Shows files one after the other. Before its first clip a video has nothing black. */
export function addAssetClips(
  document: EditorDocument,
  assetIds: string[],
  { trackId, sec }: ClipPlace,
): EditorDocument {
  let next = document
  let startSec = document.clips.length === 0 ? 0 : sec
  for (const id of assetIds) {
    const asset = findAsset(document, id)
    if (!asset || asset.fault) continue
    next = addAssetClip(next, id, { trackId, sec: startSec })
    startSec += asset.durationSec
  }
  const added = next.clips.slice(document.clips.length)
  return added.length > 0 ? withNewClips({ ...next, clips: document.clips }, added) : document
}

/** With all that shows it. The file itself stays where it is. */
export function removeAsset(document: EditorDocument, assetId: string): EditorDocument {
  if (!findAsset(document, assetId)) return document
  return {
    ...document,
    removedAssetIds: [...document.removedAssetIds, assetId],
    clips: document.clips.filter((clip) => clip.assetId !== assetId),
  }
}

/** The sound of a video gets a clip of its own. */
export function detachAudio(document: EditorDocument, clipId: string): EditorDocument {
  const clip = findClip(document, clipId)
  if (!clip || !canDetachAudioClip(document, clip)) return document
  const open = document.tracks.find(({ kind, locked }) => kind === 'audio' && !locked)
  const track = open ?? nextTrack(document.tracks, 'audio')
  const { assetId, startSec, durationSec, inSec, outSec } = clip
  const { volume, speed, fadeInSec, fadeOutSec, reverse } = clip
  const sound: EditorClip = {
    id: crypto.randomUUID(),
    trackId: track.id,
    assetId,
    startSec,
    durationSec,
    inSec,
    outSec,
    transform: DEFAULT_CLIP_TRANSFORM,
    volume,
    speed,
    fadeInSec,
    fadeOutSec,
    ...(reverse && { reverse }),
  }
  const tracks = open ? document.tracks : [...document.tracks, track]
  const silenced = changeClip({ ...document, tracks }, clipId, toggleSilent)
  return withNewClips(silenced, [sound])
}

/** What was detached can't be detached again. */
export const canDetachAudioClip = (document: EditorDocument, clip: EditorClip): boolean =>
  !clip.silent &&
  isVisualClip(document, clip) &&
  findAsset(document, clip.assetId)?.kind === 'video'

const toggleSilent = (clip: EditorClip): EditorClip => ({ ...clip, silent: !clip.silent })

export const toggleClipSilent = (document: EditorDocument, clipId: string): EditorDocument =>
  changeClip(document, clipId, toggleSilent)

/** How many clips show each file, by its id. */
export function assetUsage({ clips }: Pick<EditorDocument, 'clips'>): Map<string, number> {
  const usage = new Map<string, number>()
  for (const { assetId } of clips) {
    if (assetId) usage.set(assetId, (usage.get(assetId) ?? 0) + 1)
  }
  return usage
}
