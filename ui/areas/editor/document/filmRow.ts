import type { EditorClip } from '../../../../common/editor'
import { type CopiedClip, copyBehind, deleteClips, layApart, pasteWithFiles } from './clipList'
import { endOf, inOrder, isPlayheadAt, SAME_SEC, timelineEndSec } from './clipTimes'
import { CLIP_MIN_SEC, moveBehind, rippleOnLane, withSpeed } from './cutClips'
import {
  changeClip,
  type EditorDocument,
  findClip,
  isFilm,
  isLocked,
  isOverlay,
} from './editorDocument'
import { moveClips } from './moveClips'
import { timeFreed } from './rowEdit'
import { takeAlong } from './takeAlong'
import { closeGapsOnTrack, type FilmRow, filmRow, laneHasOverlap, liftOverlays } from './tracks'

/*
 * Films and photos follow each other in a row. What the user does to one of them only says where those of the row
 * begin then; `takeAlong` moves all that belongs to them. The assistant reckons with fixed times instead, and moves one
 * lane.
 */

/**
 * Texts that lie on these films of the row, as earlier versions let them, go above. There they belong to the films, and
 * take no time of the row.
 */
const liftTexts = (document: EditorDocument, ids: string[]): EditorDocument =>
  (filmRow(document)?.clips ?? [])
    .filter((clip) => ids.includes(clip.id) && isFilm(document, clip) && !isLocked(document, clip))
    .reduce((next, film) => liftOverlays(next, film), document)

/** Removes clips, and closes the gaps that films leave. What lies elsewhere belongs where it is. */
export function rippleDelete(document: EditorDocument, ids: string[]): EditorDocument {
  if (!filmRow(document)) return ids.reduce(rippleOnLane, document)
  const isText = (id: string) => document.clips.some((clip) => clip.id === id && isOverlay(clip))
  const before = liftTexts(deleteClips(document, ids.filter(isText)), ids)
  const row = filmRow(before)
  const rest = deleteClips(before, ids)
  if (!row || rest === before) return before
  return takeAlong(before, withoutFreed(rest, row, timeFreed(before, row, rest.clips)))
}

/** Each copy follows its clip. */
export function duplicateClips(document: EditorDocument, ids: string[]): EditorDocument {
  const row = filmRow(document)
  const films = (row?.clips ?? []).filter(
    (clip) => ids.includes(clip.id) && isFilm(document, clip) && !isLocked(document, clip),
  )
  const roomy = films.reduceRight(
    (next, film) => makeRoom(next, film, endOf(film) + film.durationSec),
    document,
  )
  const copied = copyBehind(takeAlong(document, roomy), ids)
  const copies = copied.clips.filter(({ id }) => copied.selectedClipIds.includes(id))
  const others = copies.filter((clip) => clip.trackId !== row?.trackId || !isFilm(copied, clip))
  return layApart(document, copied, others)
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
  const change = (next: EditorDocument) => changeClip(next, clipId, () => changed)
  return isFilm(document, clip) && clip.trackId === filmRow(document)?.trackId
    ? takeAlong(document, change(makeRoom(document, clip, endOf(changed))))
    : layApart(document, change(document), [changed])
}

/** Lays the clips of a lane end to end. */
export const closeGaps = (document: EditorDocument, trackId: string): EditorDocument =>
  takeAlong(document, closeGapsOnTrack(document, trackId))

/** Where a film can go in between others: where one ends and another begins, and at both ends. */
function cutsOf(clips: EditorClip[]): number[] {
  if (clips.length === 0) return []
  const cuts: number[] = []
  let end = 0
  for (const clip of clips) {
    if (endOf(clip) < end + SAME_SEC) continue // it lies on another one
    if (clip.startSec > end + SAME_SEC) cuts.push(end)
    cuts.push(clip.startSec)
    end = endOf(clip)
  }
  return [...cuts, end]
}

/** The cuts of a lane at which others make room for a film, but for those between clips that are dragged. */
export function cutsOn(
  document: EditorDocument,
  trackId: string | undefined,
  draggedIds: string[] = [],
): number[] {
  const row = filmRow(document)
  return row && row.trackId === trackId
    ? cutsOf(row.clips.filter(({ id }) => !draggedIds.includes(id)))
    : []
}

const includesTime = (times: number[], sec: number) =>
  times.some((time) => Math.abs(time - sec) < SAME_SEC)

/** Adds a clip to its lane. A film that begins at a cut of the row goes in there, and the others make room. */
export function putIn(document: EditorDocument, clip: EditorClip): EditorDocument {
  const isAtCut = includesTime(cutsOn(document, clip.trackId), clip.startSec)
  const roomy = isAtCut ? openAt(document, clip, clip.durationSec) : document
  return takeAlong(document, { ...roomy, clips: [...roomy.clips, clip] })
}

/** Pastes clips at the playhead. Where that stands at a cut of the row, films go in there, and the others make room. */
export function pasteIn(
  document: EditorDocument,
  copied: CopiedClip[],
  sec: number,
): EditorDocument {
  const trackId = filmRow(document)?.trackId
  const cuts = cutsOn(document, trackId)
  const at = cuts.find((cut) => isPlayheadAt(sec, cut)) ?? sec
  const pasted = pasteWithFiles(document, copied, at)
  const films = pasted.clips
    .slice(document.clips.length)
    .filter((clip) => clip.trackId === trackId && isFilm(pasted, clip))
  const [first] = inOrder(films)
  if (!first || !includesTime(cuts, first.startSec)) return pasted
  const roomy = openAt(document, first, timelineEndSec(films) - first.startSec)
  return pasteWithFiles(takeAlong(document, roomy), copied, at)
}

/**
 * Lets go of clips that are dragged, as `moveClips` has them. If the film in the user's hand begins at a cut of the row,
 * it goes in there with the others of the row, whose places close.
 */
export function dropClips(
  document: EditorDocument,
  ids: string[],
  bySec: number,
  to: { clipId: string; trackId: string | undefined },
): EditorDocument {
  const moved = moveClips(document, ids, bySec, to)
  const row = filmRow(document)
  const held = findClip(moved, to.clipId)
  if (!row || !held || !isFilm(moved, held) || held.trackId !== row.trackId) return moved
  const others = row.clips.filter(({ id }) => !ids.includes(id))
  if (!includesTime(cutsOf(others), held.startSec)) return moved

  const dropped = inOrder(moved.clips.filter((clip) => ids.includes(clip.id) && isIn(row, clip)))
  const countBefore = (sec: number) =>
    others.filter(({ startSec }) => startSec < sec - SAME_SEC).length
  const was = row.clips.find(({ id }) => id === held.id)
  const isSameOrder = was && countBefore(was.startSec) === countBefore(held.startSec)
  if (isSameOrder && dropped.some((clip) => laneHasOverlap(others, row.trackId, clip))) {
    return document
  }
  const apart = liftTexts(document, ids)
  if (apart !== document) return dropClips(apart, ids, bySec, to)
  const placed = isSameOrder ? dropped : putAmong(document, row, dropped, held.startSec)
  const places = new Map(placed.map((clip) => [clip.id, clip]))
  const clips = document.clips.map((clip) => places.get(clip.id) ?? clip)
  const next = takeAlong(document, { ...document, clips })
  const startIn = (all: EditorDocument) => findClip(all, held.id)?.startSec ?? 0
  // What no film has taken along is dragged all the same, such as a voice-over.
  const left = document.clips.filter((clip) => ids.includes(clip.id) && next.clips.includes(clip))
  return moveClips(
    next,
    left.map(({ id }) => id),
    startIn(next) - startIn(document),
  )
}

/** A row in which these clips have left their places, and begin one after the other at this time. */
function putAmong(document: EditorDocument, row: FilmRow, dropped: EditorClip[], sec: number) {
  const others = row.clips.filter((clip) => !dropped.some(({ id }) => id === clip.id))
  const freedBefore = timeFreed(document, row, others)
  const closed = withoutFreed({ ...document, clips: others }, row, freedBefore)
  let startSec = sec - freedBefore(sec)
  const length = dropped.reduce((sum, { durationSec }) => sum + durationSec, 0)
  const { clips } = openAt(closed, { trackId: row.trackId, startSec }, length)
  return clips.concat(
    dropped.map((clip) => {
      const placed = { ...clip, startSec }
      startSec += clip.durationSec
      return placed
    }),
  )
}

const isIn = ({ trackId }: FilmRow, clip: EditorClip) => clip.trackId === trackId

/**
 * A film is to end later or earlier. Those behind it make room, or stay as near as they were: the user may have drawn the
 * next one over its end.
 */
function makeRoom(document: EditorDocument, film: EditorClip, endSec: number): EditorDocument {
  const later = inOrder(document.clips).filter(
    ({ trackId, startSec }) => trackId === film.trackId && startSec > film.startSec + SAME_SEC,
  )
  const next = later.find((clip) => endOf(clip) > endOf(film) + SAME_SEC)
  if (!next) return document
  const onFilm = later.slice(0, later.indexOf(next))
  const { startSec } = next
  const distance = startSec - endOf(film)
  if (distance > SAME_SEC && startSec >= endSec) return document
  const isOverEnd = distance < -SAME_SEC
  const seenEnd = film.startSec + Math.min(startSec - film.startSec, CLIP_MIN_SEC)
  const nearest = isOverEnd ? Math.max(endSec + distance, seenEnd) : endSec
  return moveBehind(
    document,
    film.trackId,
    startSec,
    Math.max(nearest, ...onFilm.map(endOf)) - startSec,
  )
}

/** Moves what begins with a film or later, as far as that needs for its length. */
function openAt(
  document: EditorDocument,
  { trackId, startSec }: Pick<EditorClip, 'trackId' | 'startSec'>,
  length: number,
): EditorDocument {
  const next = inOrder(document.clips).find(
    (clip) => clip.trackId === trackId && clip.startSec > startSec - SAME_SEC,
  )
  const by = next ? startSec + length - next.startSec : 0
  return by > 0 ? moveBehind(document, trackId, startSec, by) : document
}

/** Closes a row where nothing is left. */
const withoutFreed = (
  document: EditorDocument,
  row: FilmRow,
  freedBefore: (sec: number) => number,
): EditorDocument => ({
  ...document,
  clips: document.clips.map((clip) =>
    isIn(row, clip) ? { ...clip, startSec: clip.startSec - freedBefore(clip.startSec) } : clip,
  ),
})
