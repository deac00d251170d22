import type { EditorClip, EditorTrack } from '../../../../common/editor'
import { commonSec, endOf, inOrder, SAME_SEC } from './clipTimes'
import {
  changeClip,
  clipKind,
  type EditorDocument,
  findTrack,
  isFilm,
  isOverlay,
} from './editorDocument'

type TrackKind = EditorTrack['kind']

/** As they stand in the file, in whatever language the application is. */
const NAMES: Record<TrackKind, string> = { visual: 'Dòng hình', audio: 'Dòng tiếng' }

export const createTrack = (kind: TrackKind, number: number): EditorTrack => ({
  id: crypto.randomUUID(),
  kind,
  name: `${NAMES[kind]} ${number}`,
  hidden: false,
  locked: false,
  muted: false,
})

export const nextTrack = (tracks: EditorTrack[], kind: TrackKind): EditorTrack =>
  createTrack(kind, tracks.filter((track) => track.kind === kind).length + 1)

/** That in its name: lanes keep theirs when others go. */
export const trackNumber = ({ name }: EditorTrack): string => /\d+$/.exec(name)?.[0] ?? ''

/** V1, V2 … for lanes of pictures and A1, A2 … for those of sound, by the ids of the lanes. */
export function laneLabels(tracks: EditorTrack[]): Map<string, string> {
  const counts = { visual: 0, audio: 0 }
  return new Map(
    tracks.map(({ id, kind }) => [id, `${kind === 'visual' ? 'V' : 'A'}${++counts[kind]}`]),
  )
}

interface Place {
  tracks: EditorTrack[]
  trackId: string
}

/** A lane that isn't locked: this one if it can be, or else the first of its kind, or a new one on top. */
export function placeOn(tracks: EditorTrack[], kind: TrackKind, preferredId?: string): Place {
  const open = tracks.filter((track) => track.kind === kind && !track.locked)
  const track = open.find(({ id }) => id === preferredId) ?? open[0]
  if (track) return { tracks, trackId: track.id }
  const added = nextTrack(tracks, kind)
  return { tracks: [added, ...tracks], trackId: added.id }
}

/** Films and photos that follow each other. */
export interface FilmRow {
  trackId: string
  /** All that lies on their lane, from the first to the last. */
  clips: EditorClip[]
  /** A photo that lies beneath them, on a lane of its own. */
  background: EditorClip | undefined
}

/** The lowest lane with films or photos. A single photo beneath several of them is their background. */
export function filmRow(document: EditorDocument): FilmRow | undefined {
  const films = document.clips.filter((clip) => isFilm(document, clip))
  const filmsOn = (id: string) => films.filter(({ trackId }) => trackId === id)
  const lanes = document.tracks.toReversed().filter(({ id }) => filmsOn(id).length > 0)
  const [lowest, above] = lanes
  if (!lowest) return
  const [photo, ...others] = filmsOn(lowest.id)
  const isBackground =
    photo !== undefined &&
    others.length === 0 &&
    clipKind(document, photo) === 'image' &&
    above !== undefined &&
    filmsOn(above.id).filter((film) => commonSec(film, photo) > 0).length > 1
  const trackId = (isBackground ? above : lowest).id
  const clips = inOrder(document.clips.filter((clip) => clip.trackId === trackId))
  return { trackId, clips, background: isBackground ? photo : undefined }
}

type Span = Pick<EditorClip, 'startSec' | 'durationSec'>

/** Clips that only touch don't overlap. */
export const laneHasOverlap = (clips: EditorClip[], trackId: string, span: Span): boolean =>
  clips.some(
    (clip) =>
      clip.trackId === trackId &&
      clip.startSec < endOf(span) - SAME_SEC &&
      endOf(clip) > span.startSec + SAME_SEC,
  )

type Lanes = Pick<EditorDocument, 'tracks' | 'clips'>

/** The topmost lane of a part of them that is seen and isn't locked, or a new one where that has no room. */
function placeAmong({ tracks, clips }: Lanes, span: Span, [from, to]: [number, number]): Place {
  const open = tracks
    .slice(from, to)
    .find(({ kind, locked, hidden }) => kind === 'visual' && !locked && !hidden)
  if (open && !laneHasOverlap(clips, open.id, span)) return { tracks, trackId: open.id }
  const added = nextTrack(tracks, 'visual')
  return { tracks: tracks.toSpliced(from, 0, added), trackId: added.id }
}

/** For a text or a shape: a lane above all films. */
export function pickOverlayLane(document: Lanes, span: Span): Place {
  const { tracks, clips } = document
  const films = tracks.findIndex(({ id }) =>
    clips.some((clip) => clip.trackId === id && isFilm(document, clip)),
  )
  return placeAmong(document, span, [0, films < 0 ? tracks.length : films])
}

/** For a film or a photo: a lane below all texts and shapes, but for those among films, which would hide it. */
export function pickFilmLane(document: Lanes, span: Span): Place {
  const { tracks, clips } = document
  const texts = tracks.findLastIndex(({ id }) => {
    const own = clips.filter(({ trackId }) => trackId === id)
    return own.some(isOverlay) && own.every(isOverlay)
  })
  return placeAmong(document, span, [texts + 1, tracks.length])
}

/** For a sound, be it heard or muted: a lane where it lies on no other, or a new one below or above all lanes. */
export function pickSoundLane(
  { tracks, clips }: Lanes,
  span: Span,
  { newOne = 'below', muted = false }: { newOne?: 'below' | 'above'; muted?: boolean } = {},
): Place {
  const open = tracks.filter((lane) => lane.kind === 'audio' && !lane.locked)
  const free = open.find((lane) => lane.muted === muted && !laneHasOverlap(clips, lane.id, span))
  if (free) return { tracks, trackId: free.id }
  const added = { ...nextTrack(tracks, 'audio'), muted }
  return { tracks: newOne === 'below' ? [...tracks, added] : [added, ...tracks], trackId: added.id }
}

/** Texts and shapes that a film would lie beside on its own lane go to one above. */
export function liftOverlays(document: EditorDocument, film: EditorClip): EditorDocument {
  let next = document
  for (const clip of document.clips) {
    if (!isOverlay(clip) || !laneHasOverlap([clip], film.trackId, film)) continue
    const { tracks, trackId } = pickOverlayLane(next, clip)
    next = changeClip({ ...next, tracks }, clip.id, (own) => ({ ...own, trackId }))
  }
  return next
}

export const addTrack = (document: EditorDocument, kind: TrackKind): EditorDocument => ({
  ...document,
  tracks: [nextTrack(document.tracks, kind), ...document.tracks],
})

/** With all that is on it. */
export const removeTrack = (document: EditorDocument, trackId: string): EditorDocument => ({
  ...document,
  tracks: document.tracks.filter(({ id }) => id !== trackId),
  clips: document.clips.filter((clip) => clip.trackId !== trackId),
})

/** Changes places with the lane above (-1) or below (1). */
export function moveTrack(document: EditorDocument, trackId: string, by: -1 | 1): EditorDocument {
  const from = document.tracks.findIndex(({ id }) => id === trackId)
  const [track, neighbour] = [document.tracks[from], document.tracks[from + by]]
  if (!track || !neighbour) return document
  return { ...document, tracks: document.tracks.with(from, neighbour).with(from + by, track) }
}

export const toggleTrackFlag = (
  document: EditorDocument,
  trackId: string,
  flag: 'hidden' | 'locked' | 'muted',
): EditorDocument => ({
  ...document,
  tracks: document.tracks.map((track) =>
    track.id === trackId ? { ...track, [flag]: !track[flag] } : track,
  ),
})

/** Lays the clips of a lane end to end, from the very beginning if not told otherwise. */
export function closeGapsOnTrack(
  document: EditorDocument,
  trackId: string,
  fromSec = 0,
): EditorDocument {
  if (findTrack(document, trackId)?.locked !== false) return document
  const starts = new Map<string, number>()
  let end = fromSec
  const own = document.clips.filter((clip) => clip.trackId === trackId)
  for (const clip of inOrder(own)) {
    starts.set(clip.id, end)
    end = endOf({ ...clip, startSec: end })
  }
  if (own.every(({ id, startSec }) => Math.abs(startSec - (starts.get(id) ?? 0)) <= SAME_SEC)) {
    return document
  }
  const clips = document.clips.map((clip) => ({
    ...clip,
    startSec: starts.get(clip.id) ?? clip.startSec,
  }))
  return { ...document, clips }
}
