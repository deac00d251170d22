import { clamp } from '../../../../common/arithmetic'
import type { EditorClip, EditorTrack, KaraokeTiming, SavedAsset } from '../../../../common/editor'
import { activeClipOnLane, endOf, SAME_SEC, sourceTimeAt } from './clipTimes'
import {
  changeClip,
  type EditorDocument,
  findAsset,
  findClip,
  isLocked,
  isTimedAsset,
  primaryClip,
  select,
} from './editorDocument'
import { filmRow } from './tracks'

/** No cut leaves a piece that is as short, and no trim a shorter one. */
export const CLIP_MIN_SEC = 0.3
const LONGEST_UNTIMED_SEC = 3600

export type ClipSide = 'start' | 'end'

/** Between these times a clip shows what it showed there before, or would have shown. */
export function withSpan(
  document: EditorDocument,
  clip: EditorClip,
  startSec: number,
  endSec: number,
): EditorClip {
  const times = { startSec, durationSec: endSec - startSec }
  if (!isTimedAsset(findAsset(document, clip.assetId))) {
    const karaoke = timeWords(clip.karaoke, (sec) => sec + clip.startSec - startSec)
    return { ...clip, ...times, karaoke }
  }
  const atStart = (startSec - clip.startSec) * clip.speed
  const atEnd = (endOf(clip) - endSec) * clip.speed
  const [first, last] = clip.reverse ? [atEnd, atStart] : [atStart, atEnd]
  return { ...clip, ...times, inSec: Math.max(0, clip.inSec + first), outSec: clip.outSec - last }
}

/** The words of a text, each at another time of it. */
export const timeWords = (
  karaoke: KaraokeTiming | undefined,
  timeOf: (sec: number) => number,
): KaraokeTiming | undefined =>
  karaoke && {
    ...karaoke,
    words: karaoke.words.map((word) => ({
      ...word,
      startSec: timeOf(word.startSec),
      endSec: timeOf(word.endSec),
    })),
  }

/** How far each end of a clip can be dragged: as far as its file goes. */
function reachOf(document: EditorDocument, clip: EditorClip) {
  const end = endOf(clip)
  const asset = findAsset(document, clip.assetId)
  if (!isTimedAsset(asset)) {
    return { from: Math.max(0, end - LONGEST_UNTIMED_SEC), to: clip.startSec + LONGEST_UNTIMED_SEC }
  }
  const unused = [clip.inSec, asset.durationSec - clip.outSec].map(
    (sec) => Math.max(0, sec) / clip.speed, // the file may be shorter by now
  )
  const [before = 0, after = 0] = clip.reverse ? unused.toReversed() : unused
  return { from: Math.max(0, clip.startSec - before), to: end + after }
}

/** A clip whose start or end is dragged to a time, or as near to it as can be. */
export function trimClipEdge(
  document: EditorDocument,
  clip: EditorClip,
  side: ClipSide,
  sec: number,
): EditorClip {
  const { from, to } = reachOf(document, clip)
  const { startSec } = clip
  const end = endOf(clip)
  return side === 'start'
    ? withSpan(document, clip, Math.max(from, Math.min(sec, end - CLIP_MIN_SEC)), end)
    : withSpan(document, clip, startSec, Math.max(startSec + CLIP_MIN_SEC, Math.min(sec, to)))
}

/** Copies of one film differ as little in what they say of their length. */
export const SAME_LENGTH_SEC = 0.1

/** The clips that play what their file doesn't have. */
const clipsBeyond = ({ clips }: EditorDocument, { id, durationSec }: SavedAsset) =>
  clips.filter(({ assetId, outSec }) => assetId === id && outSec > durationSec + SAME_LENGTH_SEC)

export const needsLonger = (document: EditorDocument, file: SavedAsset): boolean =>
  isTimedAsset(file) && clipsBeyond(document, file).length > 0

/** Takes away of all clips what their file doesn't have any more. */
export function cutToFile(document: EditorDocument, assetId: string): EditorDocument {
  const file = findAsset(document, assetId)
  if (!file || !needsLonger(document, file)) return document
  const { durationSec } = file
  const beyond = clipsBeyond(document, file)
  function cut(clip: EditorClip) {
    if (!beyond.includes(clip)) return clip
    const { startSec, reverse, freeze } = clip
    const missing = (clip.outSec - durationSec) / clip.speed
    if (clip.durationSec - missing < CLIP_MIN_SEC) return []
    const end = endOf(clip)
    const [from, to] = reverse ? [startSec + missing, end] : [startSec, end - missing]
    const rest = withSpan(document, clip, from, to)
    return freeze
      ? { ...rest, freeze: { sourceSec: Math.min(freeze.sourceSec, durationSec) } }
      : rest
  }
  return { ...document, clips: document.clips.flatMap(cut) }
}

/** Takes away what a clip shows before or after this time. */
export function trimToPlayhead(
  document: EditorDocument,
  clipId: string,
  side: ClipSide,
  sec: number,
): EditorDocument {
  const clip = findClip(document, clipId)
  if (!clip || isLocked(document, clip)) return document
  const end = endOf(clip)
  const [from, to] = side === 'start' ? [sec, end] : [clip.startSec, sec]
  const isInside = clip.startSec < sec && sec < end
  if (!isInside || to - from <= CLIP_MIN_SEC) return document
  return changeClip(document, clipId, () => withSpan(document, clip, from, to))
}

export const canSplitAt = (clip: EditorClip, sec: number): boolean =>
  clip.startSec + CLIP_MIN_SEC < sec && sec < endOf(clip) - CLIP_MIN_SEC

/** The clip that is cut in two at this time: the selected one, or else the film, what lies above it, or a sound. */
export function clipToSplit(document: EditorDocument, sec: number): EditorClip | undefined {
  const lanesOf = (wanted: EditorTrack['kind']) =>
    document.tracks.filter(({ kind }) => kind === wanted).map(({ id }) => id)
  const pictures = lanesOf('visual').toReversed()
  const row = Math.max(0, pictures.indexOf(filmRow(document)?.trackId ?? ''))
  const lanes = [...pictures.slice(row), ...pictures.slice(0, row), ...lanesOf('audio')]
  const clips = lanes.map((id) => activeClipOnLane(document.clips, id, sec))
  return [primaryClip(document), ...clips].find(
    (clip) => clip && canSplitAt(clip, sec) && !isLocked(document, clip),
  )
}

export function splitAtPlayhead(document: EditorDocument, sec: number): EditorDocument {
  const clip = clipToSplit(document, sec)
  if (!clip) return document
  const tailId = crypto.randomUUID()
  return select(splitClip(document, clip, sec, [crypto.randomUUID(), tailId]), [tailId])
}

/** Nothing fades or flies at the cut. */
export function splitClip(
  document: EditorDocument,
  clip: EditorClip,
  sec: number,
  [headId, tailId]: [string, string],
): EditorDocument {
  const head = withSpan(document, clip, clip.startSec, sec)
  const tail = withSpan(document, clip, sec, endOf(clip))
  const parts = [
    {
      ...head,
      id: headId,
      exit: undefined,
      fadeInSec: Math.min(clip.fadeInSec, head.durationSec),
      fadeOutSec: 0,
    },
    {
      ...tail,
      id: tailId,
      transition: undefined,
      fadeInSec: 0,
      fadeOutSec: Math.min(clip.fadeOutSec, tail.durationSec),
    },
  ]
  return { ...document, clips: document.clips.flatMap((one) => (one === clip ? parts : one)) }
}

/** Moves all that begins on a lane at this time or later. */
export const moveBehind = (
  document: EditorDocument,
  trackId: string,
  sec: number,
  by: number,
): EditorDocument => ({
  ...document,
  clips: document.clips.map((clip) =>
    clip.trackId === trackId && clip.startSec > sec - SAME_SEC
      ? { ...clip, startSec: Math.max(0, clip.startSec + by) }
      : clip,
  ),
})

/** Removes a clip, and what follows on its lane moves up. */
export function rippleOnLane(document: EditorDocument, clipId: string): EditorDocument {
  const removed = findClip(document, clipId)
  if (!removed || isLocked(document, removed)) return document
  const rest = { ...document, clips: document.clips.filter((clip) => clip !== removed) }
  return moveBehind(rest, removed.trackId, endOf(removed), -removed.durationSec)
}

/** Shows the same of its file, in more or less time. */
export const withSpeed = (clip: EditorClip, speed: number): EditorClip => ({
  ...clip,
  speed,
  durationSec: (clip.outSec - clip.inSec) / speed,
})

export const toggleReverse = (document: EditorDocument, clipId: string): EditorDocument =>
  changeClip(document, clipId, (clip) => ({ ...clip, freeze: undefined, reverse: !clip.reverse }))

/** Shows the picture of this time for the whole length of the clip. */
export const freezeAt = (document: EditorDocument, clipId: string, sec: number): EditorDocument =>
  changeClip(document, clipId, (clip) => ({
    ...clip,
    freeze: { sourceSec: clamp(sourceTimeAt(clip, sec), clip.inSec, clip.outSec) },
    reverse: undefined,
  }))

export const unfreeze = (document: EditorDocument, clipId: string): EditorDocument =>
  changeClip(document, clipId, (clip) => ({ ...clip, freeze: undefined }))
