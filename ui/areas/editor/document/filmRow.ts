import type { EditorClip } from '../../../../common/editor'
import { copyBehind, deleteClips } from './clipList'
import { endOf, SAME_SEC, sourceTimeAt, timelineEndSec } from './clipTimes'
import {
  CLIP_MIN_SEC,
  canSplitAt,
  moveBehind,
  rippleOnLane,
  splitClip,
  trimClipEdge,
  withSpeed,
} from './cutClips'
import {
  changeClip,
  clipKind,
  type EditorDocument,
  findClip,
  isFilm,
  isLocked,
} from './editorDocument'
import { closeGapsOnTrack, laneHasOverlap } from './tracks'

/*
 * Films and photos follow each other in a row. What the user does to one of them neither covers the next nor
 * leaves behind what lies above the others. The assistant reckons with fixed times instead, and moves one lane.
 */

const inOrder = (clips: EditorClip[]) =>
  clips.toSorted((one, other) => one.startSec - other.startSec)

/** What is seen on its lane when a clip has ended. The user may have drawn it over the end of that. */
const nextOf = ({ clips }: EditorDocument, { trackId, startSec, durationSec }: EditorClip) =>
  inOrder(clips).find(
    (clip) =>
      clip.trackId === trackId &&
      clip.startSec > startSec + SAME_SEC &&
      endOf(clip) > startSec + durationSec + SAME_SEC,
  )

/** The films that carry the others: those on the lowest lane that has any. */
function carryingFilms(document: EditorDocument): EditorClip[] {
  const films = document.clips.filter((clip) => isFilm(document, clip))
  const lane = document.tracks.findLast(({ id }) => films.some(({ trackId }) => trackId === id))
  return inOrder(films.filter(({ trackId }) => trackId === lane?.id))
}

/** Texts, shapes, smaller films and detached sound belong to the film below them; songs and voice-overs don't. */
const belongsToFilm = (document: EditorDocument, clip: EditorClip) =>
  clipKind(document, clip) !== 'audio' && !isLocked(document, clip)

/** Moves what lies above films as far as they have moved, and lets it last no longer than they do. */
function carryAlong(before: EditorDocument, after: EditorDocument): EditorDocument {
  const films = carryingFilms(before)
  const lane = films[0]?.trackId
  const starts = new Map(after.clips.map(({ id, startSec }) => [id, startSec]))
  const oldEnd = timelineEndSec(films)
  const end = timelineEndSec(after.clips.filter(({ trackId }) => trackId === lane))

  function carry(clip: EditorClip): EditorClip {
    if (clip.trackId === lane || !belongsToFilm(before, clip)) return clip
    const film = films.findLast(({ startSec }) => startSec < clip.startSec + SAME_SEC)
    const by = film ? (starts.get(film.id) ?? film.startSec) - film.startSec : 0
    const moved = by === 0 ? clip : { ...clip, startSec: Math.max(0, clip.startSec + by) }
    const isTooLong = endOf(clip) < oldEnd + SAME_SEC && endOf(moved) > end + SAME_SEC
    return isTooLong && moved.startSec < end - CLIP_MIN_SEC
      ? trimClipEdge(after, moved, 'end', end)
      : moved
  }
  return { ...after, clips: after.clips.map(carry) }
}

/** Detached sound goes on over the cut between two parts of its film. It is cut there too, so that each goes along. */
function cutSoundAt(document: EditorDocument, film: EditorClip): EditorDocument {
  const { startSec, assetId } = film
  const sound = document.clips.find(
    (clip) =>
      clip.assetId === assetId &&
      !isFilm(document, clip) &&
      belongsToFilm(document, clip) &&
      canSplitAt(clip, startSec) &&
      Math.abs(sourceTimeAt(clip, startSec) - sourceTimeAt(film, startSec)) < SAME_SEC,
  )
  return sound ? splitClip(document, sound, startSec, [sound.id, crypto.randomUUID()]) : document
}

/** A film is to end later or earlier. Those behind it make room, or stay as near as they were. */
function makeRoom(document: EditorDocument, film: EditorClip, endSec: number): EditorDocument {
  const next = nextOf(document, film)
  if (!next) return document
  const { startSec } = next
  const distance = startSec - endOf(film)
  const nearest = distance < -SAME_SEC ? endSec + distance : endSec
  if (distance > SAME_SEC && startSec >= nearest) return document
  const cut = cutSoundAt(document, next)
  return carryAlong(cut, moveBehind(cut, film.trackId, startSec, nearest - startSec))
}

/** Each copy follows its clip. */
export function duplicateClips(document: EditorDocument, ids: string[]): EditorDocument {
  const films = document.clips.filter(
    (clip) => ids.includes(clip.id) && isFilm(document, clip) && !isLocked(document, clip),
  )
  const roomy = inOrder(films).reduceRight(
    (next, film) => makeRoom(next, film, endOf(film) + film.durationSec),
    document,
  )
  return copyBehind(roomy, ids)
}

/** Plays a clip faster or slower. */
export function changeSpeed(
  document: EditorDocument,
  clipId: string,
  speed: number,
): EditorDocument {
  const clip = findClip(document, clipId)
  if (!clip) return document
  const changed = withSpeed(clip, speed)
  const roomy = isFilm(document, clip) ? makeRoom(document, clip, endOf(changed)) : document
  return changeClip(roomy, clipId, () => changed)
}

/** Removes a clip, and closes its gap. Texts above films leave none: the later ones belong where their films are. */
export function rippleDelete(document: EditorDocument, clipId: string): EditorDocument {
  const removed = findClip(document, clipId)
  if (!removed || isLocked(document, removed)) return document
  if (!isFilm(document, removed)) {
    const isAboveFilms = belongsToFilm(document, removed) && carryingFilms(document).length > 0
    return isAboveFilms ? deleteClips(document, [clipId]) : rippleOnLane(document, clipId)
  }
  const next = nextOf(document, removed)
  const cut = next ? cutSoundAt(cutSoundAt(document, removed), next) : document
  const holeEnd = Math.min(endOf(removed), next?.startSec ?? Number.POSITIVE_INFINITY)
  const rest = deleteClips(cut, [clipId])
  const closed = moveBehind(rest, removed.trackId, holeEnd, removed.startSec - holeEnd)
  return withoutCovered(cut, carryAlong(cut, closed), removed)
}

/** Lays the clips of a lane end to end. */
export const closeGaps = (document: EditorDocument, trackId: string): EditorDocument =>
  carryAlong(document, closeGapsOnTrack(document, trackId))

/** What lay above a removed film stays there, unless that of the next one takes its place. */
function withoutCovered(before: EditorDocument, after: EditorDocument, removed: EditorClip) {
  const starts = new Map(before.clips.map(({ id, startSec }) => [id, startSec]))
  const moved = after.clips.filter(({ id, startSec }) => starts.get(id) !== startSec)
  const isCovered = (clip: EditorClip) =>
    !moved.includes(clip) &&
    clip.trackId !== removed.trackId &&
    clip.startSec > removed.startSec - SAME_SEC &&
    endOf(clip) < endOf(removed) + SAME_SEC &&
    laneHasOverlap(moved, clip.trackId, clip)
  return { ...after, clips: after.clips.filter((clip) => !isCovered(clip)) }
}
