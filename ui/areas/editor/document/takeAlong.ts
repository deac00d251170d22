import type { EditorClip } from '../../../../common/editor'
import { layApart } from './clipList'
import { commonSec, endOf, inOrder, SAME_SEC, timelineEndSec } from './clipTimes'
import { CLIP_MIN_SEC, canSplitAt, splitClip, timeWords, trimClipEdge, withSpan } from './cutClips'
import {
  type EditorDocument,
  findAsset,
  findClip,
  isLocked,
  isTimedAsset,
  isVisualClip,
} from './editorDocument'
import { isInStep, makeRowEdit, ownersOf, type RowEdit } from './rowEdit'
import { filmRow, laneHasOverlap } from './tracks'

/**
 * Moves what belongs to the films of a row after that was edited: each clip keeps its distance to the first of its films.
 * Time that is cut out of the row is cut out of what goes on above it, too. What belonged to a film that is gone stays,
 * unless others need its place. Locked clips never move.
 */
export function takeAlong(before: EditorDocument, after: EditorDocument): EditorDocument {
  const row = filmRow(before)
  if (!row) return after
  const edit = makeRowEdit(before, after, row)
  const { later, films, oldEnd, end } = edit
  const isAsBefore = row.clips.every(({ id, startSec }) => later.get(id)?.startSec === startSec)
  if (films.length === 0 || (isAsBefore && end === oldEnd)) return after

  const cut = cutSounds(edit)
  const left: EditorClip[] = []
  const moved: EditorClip[] = []
  const clips = cut.clips.map((clip) => {
    if (clip.trackId === row.trackId || isLocked(after, clip)) return clip
    if (isBeneathAll(edit, clip)) return spread(edit, clip)
    const own = ownersOf(edit, clip)
    if (!own?.length) {
      if (own) left.push(clip)
      return clip
    }
    const next = carry(edit, clip, own)
    if (next.startSec !== clip.startSec) moved.push(next)
    return next
  })
  const isInTheWay = (clip: EditorClip) =>
    left.includes(clip) && laneHasOverlap(moved, clip.trackId, clip)
  const cleared = endWithNext(cut, { ...cut, clips: clips.filter((clip) => !isInTheWay(clip)) })

  const pictures = moved.filter((clip) => isVisualClip(after, clip))
  const sounds = moved.filter((clip) => !pictures.includes(clip))
  return layApart(cut, layApart(cut, cleared, sounds), pictures, 0.5)
}

/** A clip beside the films that it belongs to, where these are now. */
function carry(edit: RowEdit, clip: EditorClip, own: EditorClip[]): EditorClip {
  const { after, later, timeLeft, oldEnd, end } = edit
  /** How much of the time between its start and this one is left. */
  const leftUntil = (sec: number) => timeLeft(sec) - timeLeft(clip.startSec)
  const first = Math.min(...own.map((film) => film.startSec))
  const newFirst = Math.min(...own.map((film) => (later.get(film.id) ?? film).startSec))
  const lead = leftUntil(first)
  const isInGap = own.every((film) => commonSec(film, clip) < SAME_SEC)
  const earliest = isInGap ? gapBefore(edit, newFirst) : Number.NEGATIVE_INFINITY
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
  const wordTime = (sec: number) => leftUntil(clip.startSec + sec) + startSec - newStart
  return {
    ...withSpan(after, clip, newStart + by, newEnd + by),
    startSec: newStart,
    karaoke: timeWords(clip.karaoke, wordTime),
  }
}

/** Where a gap of the row begins that ends at this time. */
const gapBefore = ({ after, row }: RowEdit, sec: number) =>
  timelineEndSec(after.clips.filter((clip) => clip.trackId === row.trackId && clip.startSec < sec))

const isBeneathAll = ({ row, oldEnd }: RowEdit, { id, startSec, durationSec }: EditorClip) =>
  id === row.background?.id &&
  startSec < (row.clips[0]?.startSec ?? 0) + SAME_SEC &&
  startSec + durationSec > oldEnd - SAME_SEC

/** A background stays beneath all films. */
function spread({ after, oldEnd, end }: RowEdit, photo: EditorClip): EditorClip {
  const isAsLong = endOf(photo) < oldEnd + SAME_SEC
  return withSpan(after, photo, photo.startSec, isAsLong ? end : Math.max(end, endOf(photo)))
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
      ? trimClipEdge(after, clip, 'end', next.startSec)
      : clip
  }
  return { ...after, clips: after.clips.map(end) }
}

/** Detached sound that goes on over a cut is cut there too if the films on both sides part. */
function cutSounds({ after, row, later }: RowEdit): EditorDocument {
  const wayOf = ({ id, startSec }: EditorClip) => (later.get(id)?.startSec ?? Number.NaN) - startSec
  const stayTogether = (one: EditorClip, other: EditorClip) =>
    Math.abs(wayOf(one) - wayOf(other)) < SAME_SEC || (!later.has(one.id) && !later.has(other.id))
  let cut = after
  for (const sound of after.clips) {
    if (isVisualClip(after, sound) || isLocked(after, sound)) continue
    let rest = sound
    let last: EditorClip | undefined
    for (const film of row.clips.filter((one) => isInStep(sound, one))) {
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
