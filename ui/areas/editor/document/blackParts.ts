import { DESIGN_CANVAS, type EditorClip } from '../../../../common/editor'
import { frameAt } from '../../../../common/editor/frames'
import { endOf, SAME_SEC } from './clipTimes'
import { type EditorDocument, findTrack, isFilm } from './editorDocument'
import { closeGaps } from './filmRow'
import { type Span, shownClips, videoEndSec } from './shownClips'
import { endMusic, pictureEndSec } from './sounds'
import { filmRow } from './tracks'

/** In the middle of a video a single black frame flashes, but nobody sees less than this at its end. */
const SEEN_AT_END_SEC = 0.5

/** A film or photo, however small, or a shape that is the background of the whole picture. Texts are on black. */
function isPicture({ text, shape, transform }: EditorClip): boolean {
  if (!shape) return !text
  const { width, height } = DESIGN_CANVAS
  const { scale } = transform
  return shape.fill !== null && shape.widthPx * scale >= width && shape.heightPx * scale >= height
}

/**
 * The parts in which the video is black, with or without a text. Where there are no films or photos at all, texts are
 * on black by choice, and only what follows the last one counts.
 */
export function blackParts(document: EditorDocument): Span[] {
  const end = videoEndSec(document)
  const pictures = document.clips.some((clip) => isFilm(document, clip))
    ? shownClips(document).flatMap(({ clip, spans }) => (isPicture(clip) ? spans : []))
    : [{ startSec: 0, endSec: pictureEndSec(document) || end }]
  const startSec = Math.max(0, ...pictures.map(({ endSec }) => endSec))
  const gaps = gapsBetween(pictures)
  return end - startSec < SEEN_AT_END_SEC ? gaps : [...gaps, { startSec, endSec: end }]
}

/** From the very beginning to the last of them. */
function gapsBetween(spans: Span[]): Span[] {
  let end = 0
  return spans
    .toSorted((one, other) => one.startSec - other.startSec)
    .flatMap((span) => {
      const gap = { startSec: end, endSec: span.startSec }
      end = Math.max(end, span.endSec)
      return frameAt(gap.startSec) < frameAt(gap.endSec) ? gap : []
    })
}

const blackSec = (document: EditorDocument) =>
  blackParts(document).reduce((sum, { startSec, endSec }) => sum + endSec - startSec, 0)

export const isLessBlack = (document: EditorDocument, other: EditorDocument): boolean =>
  blackSec(document) < blackSec(other) - SAME_SEC

/**
 * Lays the films end to end, where that leaves less black. It doesn't where a voice goes on for as long as before, and
 * where a photo fills one of the gaps, it would lie over a film then.
 */
export function closeBlackGaps(document: EditorDocument): EditorDocument {
  const row = filmRow(document)
  if (!row || findTrack(document, row.trackId)?.hidden) return document
  const black = blackParts(document)
  const isBlack = (gap: Span) =>
    black.some(({ startSec, endSec }) => startSec <= gap.startSec && gap.endSec <= endSec)
  const films = row.clips.map((clip) => ({ startSec: clip.startSec, endSec: endOf(clip) }))
  const gaps = gapsBetween(films)
  if (gaps.length === 0 || !gaps.every(isBlack)) return document
  const closed = closeGaps(document, row.trackId)
  return isLessBlack(endMusic(closed), endMusic(document)) ? closed : document
}

/** With the hidden ones. */
export const withAllLanes = (document: EditorDocument): EditorDocument => ({
  ...document,
  tracks: document.tracks.map((track) => ({ ...track, hidden: false })),
})
