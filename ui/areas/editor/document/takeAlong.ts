import { clamp } from '../../../../common/arithmetic'
import type { EditorClip } from '../../../../common/editor'
import { layApart } from './clipList'
import {
  commonSec,
  endOf,
  inOrder,
  laneEndSec,
  SAME_SEC,
  sourceTimeAt,
  timelineEndSec,
} from './clipTimes'
import { CLIP_MIN_SEC, canSplitAt, splitClip, timeWords, withSpan } from './cutClips'
import {
  type EditorDocument,
  findAsset,
  findClip,
  isFilm,
  isLocked,
  isTimedAsset,
  isVisualClip,
} from './editorDocument'
import { type Span, withoutClip } from './shownClips'
import { type FilmRow, filmRow, laneHasOverlap } from './tracks'

/** Tells of each time how much of what comes before it only films have filled that are not among these clips. */
export function timeFreed(document: EditorDocument, { clips }: FilmRow, left: EditorClip[]) {
  const ids = new Set(left.map(({ id }) => id))
  const gone = clips.filter((clip) => isFilm(document, clip) && !ids.has(clip.id))
  const filled = gone.reduce<Span[]>(
    (spans, clip) => [
      ...withoutClip(spans, clip),
      { startSec: clip.startSec, endSec: endOf(clip) },
    ],
    [],
  )
  const freed = clips.filter(({ id }) => ids.has(id)).reduce(withoutClip, filled)
  return (sec: number) =>
    freed.reduce(
      (sum, { startSec, endSec }) => sum + clamp(sec - startSec, 0, endSec - startSec),
      0,
    )
}

/** Whether a sound plays what a film shows, as the film's own does. */
function isInStep(sound: EditorClip, film: EditorClip): boolean {
  if (sound.assetId !== film.assetId || commonSec(sound, film) < SAME_SEC) return false
  const moving = { ...film, freeze: undefined }
  const both = [Math.max(sound.startSec, film.startSec), Math.min(endOf(sound), endOf(film))]
  return both.every(
    (sec) => Math.abs(sourceTimeAt(sound, sec) - sourceTimeAt(moving, sec)) < SAME_SEC,
  )
}

/**
 * Moves what belongs to the films of a row after that was edited. What lies on another lane of pictures belongs to each
 * film that it covers by half, or that is beneath half of it, and keeps its distance to the first of these; in a gap, to
 * the next film. Detached sound belongs in the same way to films with which it is in step. Songs, voice-overs and locked
 * clips belong to none. Time that is cut out of the row is cut out of what goes on above it, too.
 */
export function takeAlong(before: EditorDocument, after: EditorDocument): EditorDocument {
  const row = filmRow(before)
  if (!row) return after
  const { trackId, background } = row
  const later = new Map(after.clips.map((clip) => [clip.id, clip]))
  const [oldEnd, end] = [timelineEndSec(row.clips), laneEndSec(after.clips, trackId)]
  const films = row.clips.filter(({ id }) => later.has(id))
  const isAsBefore = row.clips.every(({ id, startSec }) => later.get(id)?.startSec === startSec)
  if (films.length === 0 || (isAsBefore && end === oldEnd)) return after

  const pictures = before.clips.filter((clip) => isFilm(before, clip))
  const seenParts = new Map(row.clips.map((film, at) => [film.id, seenPart(row.clips, film, at)]))
  const startOf = ({ id, startSec }: EditorClip) => later.get(id)?.startSec ?? startSec
  const freedBefore = timeFreed(before, row, after.clips)
  /** A time without all that was cut out before it. */
  const timeLeft = (sec: number) => sec - freedBefore(sec)

  function filmsOf(clip: EditorClip, among = films): EditorClip[] {
    const rest = timeLeft(endOf(clip)) - timeLeft(clip.startSec)
    const isOverGone = rest < clip.durationSec / 2 - SAME_SEC
    const length = isOverGone ? clip.durationSec : rest
    const own = among.filter((film) => {
      const seen = seenParts.get(film.id) ?? film
      return commonSec(seen, clip) > Math.min(seen.durationSec, length) / 2 - SAME_SEC
    })
    if (own.length > 0 || isOverGone) return own
    const next = among.find(({ startSec }) => startSec > clip.startSec - SAME_SEC)
    return [next ?? among.at(-1)].flatMap((film) => film ?? [])
  }

  /** None where all of them are gone, and undefined for what belongs to no film at all. */
  function ownersOf(clip: EditorClip): EditorClip[] | undefined {
    if (isVisualClip(before, clip)) return filmsOf(clip)
    const shown = pictures.filter((film) => isInStep(clip, film))
    const coming = shown.filter(({ id }) => later.get(id)?.trackId === trackId)
    const isOfRow = coming.length > 0 || shown.some((film) => film.trackId === trackId)
    return isOfRow ? filmsOf(clip, coming) : shown[0] && filmsOf(shown[0])
  }

  const isInGap = (clip: EditorClip, own: EditorClip[]) =>
    own.every((film) => commonSec(film, clip) < SAME_SEC)
  /** Where a gap begins that ends at this time. */
  const gapBefore = (sec: number) =>
    timelineEndSec(after.clips.filter((clip) => clip.trackId === trackId && clip.startSec < sec))

  function carry(clip: EditorClip, own: EditorClip[]): EditorClip {
    /** How much of the time between its start and this one is left. */
    const leftUntil = (sec: number) => timeLeft(sec) - timeLeft(clip.startSec)
    const first = Math.min(...own.map(({ startSec }) => startSec))
    const lead = leftUntil(first)
    const newFirst = Math.min(...own.map(startOf))
    const earliest = isInGap(clip, own) ? gapBefore(newFirst) : Number.NEGATIVE_INFINITY
    const startSec = Math.max(earliest, newFirst - lead)
    // What plays a file stays in step with the films, so its time is cut out too. Others last as long as before.
    const isTimed = isTimedAsset(findAsset(after, clip.assetId))
    const from = isTimed && lead > 0 ? first - lead : clip.startSec
    const rest = leftUntil(endOf(clip))
    const length = isTimed ? rest : clip.durationSec
    const isTooLong = endOf(clip) < oldEnd + SAME_SEC && startSec < end - CLIP_MIN_SEC
    const newEnd = isTooLong ? Math.min(startSec + length, end) : startSec + length
    const changes = [startSec - clip.startSec, newEnd - endOf(clip), rest - clip.durationSec]
    if (changes.every((sec) => Math.abs(sec) < SAME_SEC)) return clip
    const newStart = Math.max(0, startSec)
    if (newEnd - newStart < CLIP_MIN_SEC) return { ...clip, startSec: newStart }
    const by = from - startSec
    return {
      ...withSpan(after, clip, newStart + by, newEnd + by),
      startSec: newStart,
      karaoke: timeWords(
        clip.karaoke,
        (sec) => leftUntil(clip.startSec + sec) + startSec - newStart,
      ),
    }
  }

  const isBeneathAll = ({ id, startSec, durationSec }: EditorClip) =>
    id === background?.id &&
    startSec < (row.clips[0]?.startSec ?? 0) + SAME_SEC &&
    startSec + durationSec > oldEnd - SAME_SEC

  /** A background stays beneath all films. */
  function spread(photo: EditorClip): EditorClip {
    const isAsLong = endOf(photo) < oldEnd + SAME_SEC
    return withSpan(after, photo, photo.startSec, isAsLong ? end : Math.max(end, endOf(photo)))
  }

  const cut = cutSounds(after, row.clips, later)
  const left: EditorClip[] = []
  const moved: EditorClip[] = []
  const clips = cut.clips.map((clip) => {
    if (clip.trackId === trackId || isLocked(after, clip)) return clip
    if (isBeneathAll(clip)) return spread(clip)
    const own = ownersOf(clip)
    if (!own?.length) {
      if (own) left.push(clip)
      return clip
    }
    const next = carry(clip, own)
    if (next.startSec !== clip.startSec) moved.push(next)
    return next
  })
  // What belonged to a film that is gone stays, unless others need its place.
  const isInTheWay = (clip: EditorClip) =>
    left.includes(clip) && laneHasOverlap(moved, clip.trackId, clip)
  const cleared = endWithNext(cut, {
    ...cut,
    clips: clips.filter((clip) => !isInTheWay(clip)),
  })
  const isSound = (clip: EditorClip) => !isVisualClip(after, clip)
  const apart = layApart(cut, cleared, moved.filter(isSound))
  return layApart(
    cut,
    apart,
    moved.filter((clip) => !isSound(clip)),
    0.5,
  )
}

/** The next film may be drawn over the end of one. */
function seenPart(row: EditorClip[], film: EditorClip, at: number) {
  const next = row.find((other, index) => index > at && endOf(other) > endOf(film))
  const endSec = Math.min(endOf(film), next?.startSec ?? Number.POSITIVE_INFINITY)
  return { startSec: film.startSec, durationSec: endSec - film.startSec }
}

/** What ended before the next one on its lane began still does, or it would be seen again behind that. */
function endWithNext(before: EditorDocument, after: EditorDocument): EditorDocument {
  const earlier = new Map(before.clips.map((clip) => [clip.id, clip]))
  const inTime = inOrder(after.clips)
  const lanes = new Map(
    after.tracks.map(({ id }) => [id, inTime.filter(({ trackId }) => trackId === id)]),
  )
  function end(clip: EditorClip): EditorClip {
    const was = earlier.get(clip.id)
    if (!was || !isVisualClip(after, clip)) return clip
    const next = lanes.get(clip.trackId)?.find(({ id, startSec }) => {
      const isLater = startSec > clip.startSec + CLIP_MIN_SEC
      return isLater && (earlier.get(id)?.startSec ?? 0) > endOf(was) - SAME_SEC
    })
    return next && next.startSec < endOf(clip) - SAME_SEC
      ? withSpan(after, clip, clip.startSec, next.startSec)
      : clip
  }
  return { ...after, clips: after.clips.map(end) }
}

/** Detached sound that goes on over a cut is cut there too if the films on both sides part. */
function cutSounds(document: EditorDocument, row: EditorClip[], later: Map<string, EditorClip>) {
  const wayOf = ({ id, startSec }: EditorClip) => (later.get(id)?.startSec ?? Number.NaN) - startSec
  const stayTogether = (one: EditorClip, other: EditorClip) =>
    Math.abs(wayOf(one) - wayOf(other)) < SAME_SEC || (!later.has(one.id) && !later.has(other.id))
  let cut = document
  for (const sound of document.clips) {
    if (isVisualClip(document, sound) || isLocked(document, sound)) continue
    let rest = sound
    let last: EditorClip | undefined
    for (const film of row.filter((one) => isInStep(sound, one))) {
      if (last && !stayTogether(last, film) && canSplitAt(rest, film.startSec)) {
        const tailId = crypto.randomUUID()
        cut = splitClip(cut, rest, film.startSec, [rest.id, tailId])
        rest = findClip(cut, tailId) ?? rest
      }
      last = film
    }
  }
  return cut
}
