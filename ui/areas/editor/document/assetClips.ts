import { DEFAULT_CLIP_TRANSFORM, type EditorClip } from '../../../../common/editor'
import { layApart, withNewClips } from './clipList'
import { laneEndSec, timelineEndSec } from './clipTimes'
import {
  changeClip,
  type EditorAsset,
  type EditorDocument,
  findAsset,
  findClip,
  findTrack,
  isFilm,
  isOverlay,
  isVisualClip,
  primaryClip,
  select,
} from './editorDocument'
import { putIn } from './filmRow'
import { soundKindOf } from './sounds'
import {
  filmRow,
  laneHasOverlap,
  liftOverlays,
  nextTrack,
  pickFilmLane,
  pickSoundLane,
  placeOn,
} from './tracks'

const laneKindOf = (asset: EditorAsset) => (asset.kind === 'audio' ? 'audio' : 'visual')

/** A time on a lane. */
export interface ClipPlace {
  trackId: string | undefined
  sec: number
}

/** Behind the last film of the row, or behind all others where that is locked or hidden. */
function behindFilms(document: EditorDocument, durationSec: number) {
  const row = filmRow(document)
  const lane = row && findTrack(document, row.trackId)
  const isOpen = lane && !lane.locked && !lane.hidden
  const { clips } = isOpen ? row : document
  const startSec = timelineEndSec(clips.filter((clip) => isFilm(document, clip)))
  return isOpen
    ? { tracks: document.tracks, trackId: row.trackId, startSec }
    : { ...pickFilmLane(document, { startSec, durationSec }), startSec }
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

/**
 * On the wanted lane if that takes it in. A film that is dropped on sounds joins the row, and one that is dropped on a lane
 * of texts goes below them.
 */
function placeAt(document: EditorDocument, asset: EditorAsset, { trackId, sec }: ClipPlace) {
  const span = { startSec: Math.max(0, sec), durationSec: asset.durationSec }
  const kind = laneKindOf(asset)
  const isFit = document.tracks.some((track) => track.id === trackId && track.kind === kind)
  const place = placeOn(document.tracks, kind, isFit ? trackId : filmRow(document)?.trackId)
  const own = document.clips.filter((clip) => clip.trackId === place.trackId)
  const isOnTexts = own.every(isOverlay) && laneHasOverlap(own, place.trackId, span)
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
  return select(putIn(liftOverlays({ ...document, tracks }, clip), clip), [clip.id])
}

/** Before its first film a video has nothing black, also where that is dropped below the texts of a template. */
function beginsVideo(document: EditorDocument, assetIds: string[], { trackId = '' }: ClipPlace) {
  const { clips } = document
  if (clips.length === 0) return true
  const bringsFilms = assetIds.some((id) => findAsset(document, id)?.kind !== 'audio')
  const hasFilms = clips.some((clip) => isFilm(document, clip))
  return bringsFilms && !hasFilms && laneEndSec(clips, trackId) === 0
}

/**
 * Shows files that come together: films and photos one after the other, and so voices and songs, which begin with the
 * first of them. Only the last one is selected, so that the user can drag any of them to another place.
 */
export function addAssetClips(
  document: EditorDocument,
  assetIds: string[],
  place: ClipPlace,
): EditorDocument {
  const start = beginsVideo(document, assetIds, place) ? { ...place, sec: 0 } : place
  const places = { picture: start, voice: start, song: start }
  const addedIds: string[] = []
  let next = document
  for (const id of assetIds) {
    const asset = findAsset(document, id)
    if (!asset || asset.fault) continue
    const isSong = soundKindOf(asset) === 'song'
    const sort = asset.kind !== 'audio' ? 'picture' : isSong ? 'song' : 'voice'
    next = addAssetClip(next, id, places[sort])
    addedIds.push(...next.selectedClipIds)
    const trackId = primaryClip(next)?.trackId
    places[sort] = { trackId, sec: places[sort].sec + asset.durationSec }
  }
  const isAdded = ({ id }: EditorClip) => addedIds.includes(id)
  const sounds = next.clips.filter((clip) => isAdded(clip) && !isVisualClip(next, clip))
  return layApart(document, next, sounds)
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

/** The sound of a video gets a clip of its own, where it lies on no other. */
export function detachAudio(document: EditorDocument, clipId: string): EditorDocument {
  const clip = findClip(document, clipId)
  if (!clip || !canDetachAudioClip(document, clip)) return document
  const { tracks, trackId } = pickSoundLane(document, clip)
  const { assetId, startSec, durationSec, inSec, outSec } = clip
  const { volume, speed, fadeInSec, fadeOutSec, reverse } = clip
  const sound: EditorClip = {
    id: crypto.randomUUID(),
    trackId,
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
