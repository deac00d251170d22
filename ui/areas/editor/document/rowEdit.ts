import { clamp } from '../../../../common/arithmetic'
import type { EditorClip } from '../../../../common/editor'
import { commonSec, endOf, laneEndSec, SAME_SEC, sourceTimeAt, timelineEndSec } from './clipTimes'
import { type EditorDocument, isFilm, isVisualClip } from './editorDocument'
import { type Span, withoutClip } from './shownClips'
import type { FilmRow } from './tracks'

/** What an edit has made of a row of films, for all that lies on other lanes. */
export interface RowEdit {
  before: EditorDocument
  after: EditorDocument
  row: FilmRow
  /** All clips after the edit, by their ids. */
  later: Map<string, EditorClip>
  /** Those of the row that are left, as they were before. */
  films: EditorClip[]
  /** For how long each of the row was seen, by their ids. */
  seenSecs: Map<string, number>
  /** When the row ended, and when it ends now. */
  oldEnd: number
  end: number
  /** A time without all that was cut out of the row before it. */
  timeLeft(sec: number): number
}

export function makeRowEdit(before: EditorDocument, after: EditorDocument, row: FilmRow): RowEdit {
  const later = new Map(after.clips.map((clip) => [clip.id, clip]))
  const freedBefore = timeFreed(before, row, after.clips)
  return {
    before,
    after,
    row,
    later,
    films: row.clips.filter(({ id }) => later.has(id)),
    seenSecs: new Map(row.clips.map((film, at) => [film.id, seenSec(row.clips, film, at)])),
    oldEnd: timelineEndSec(row.clips),
    end: laneEndSec(after.clips, row.trackId),
    timeLeft: (sec) => sec - freedBefore(sec),
  }
}

/** The next film may be drawn over the end of one. */
function seenSec(row: EditorClip[], film: EditorClip, at: number): number {
  const next = row.find((other, index) => index > at && endOf(other) > endOf(film))
  return Math.min(endOf(film), next?.startSec ?? Number.POSITIVE_INFINITY) - film.startSec
}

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
export function isInStep(sound: EditorClip, film: EditorClip): boolean {
  if (sound.assetId !== film.assetId || commonSec(sound, film) < SAME_SEC) return false
  const moving = { ...film, freeze: undefined }
  const both = [Math.max(sound.startSec, film.startSec), Math.min(endOf(sound), endOf(film))]
  return both.every(
    (sec) => Math.abs(sourceTimeAt(sound, sec) - sourceTimeAt(moving, sec)) < SAME_SEC,
  )
}

/**
 * To which films of the row a clip of another lane belongs: a picture to each that it covers by half, or that is beneath
 * half of it, and in a gap to the next one. Detached sound belongs in the same way to those with which it is in step. The
 * answer is an empty list where all of them are gone, and undefined for songs and voice-overs, which belong to none.
 */
export function ownersOf(edit: RowEdit, clip: EditorClip): EditorClip[] | undefined {
  const { before, later, row } = edit
  if (isVisualClip(before, clip)) return filmsAt(edit, clip)
  const shown = before.clips.filter((film) => isInStep(clip, film) && isFilm(before, film))
  const coming = shown.filter(({ id }) => later.get(id)?.trackId === row.trackId)
  const isOfRow = coming.length > 0 || shown.some(({ trackId }) => trackId === row.trackId)
  return isOfRow ? filmsAt(edit, clip, coming) : shown[0] && filmsAt(edit, shown[0])
}

function filmsAt(edit: RowEdit, clip: EditorClip, among = edit.films): EditorClip[] {
  const { seenSecs, timeLeft } = edit
  const rest = timeLeft(endOf(clip)) - timeLeft(clip.startSec)
  const isOverGone = rest < clip.durationSec / 2 - SAME_SEC
  const length = isOverGone ? clip.durationSec : rest
  const own = among.filter((film) => {
    const { startSec } = film
    const durationSec = seenSecs.get(film.id) ?? film.durationSec
    const half = Math.min(durationSec, length) / 2
    return commonSec({ startSec, durationSec }, clip) > half - SAME_SEC
  })
  if (own.length > 0 || isOverGone) return own
  const next = among.find(({ startSec }) => startSec > clip.startSec - SAME_SEC)
  return [next ?? among.at(-1)].flatMap((film) => film ?? [])
}
