import type { EditorClip } from '../../../../common/editor'
import { frameAt } from '../../../../common/editor/frames'
import { endOf } from './clipTimes'
import { type EditorDocument, findAsset, findTrack, isTimedAsset } from './editorDocument'

// What is seen and heard of a document, in the preview as in the exported file.

/** Some seconds of the timeline. */
export interface Span {
  startSec: number
  endSec: number
}

/** A clip that is seen, and when. */
export interface ShownClip {
  clip: EditorClip
  spans: Span[]
}

const known = new WeakMap<EditorDocument, ShownClip[]>()

/** All clips that are seen at some time, from the lowest to the highest. */
export function shownClips(document: EditorDocument): ShownClip[] {
  const shown = known.get(document) ?? findShown(document)
  known.set(document, shown)
  return shown
}

const findShown = (document: EditorDocument) =>
  document.tracks
    .toReversed()
    .filter(({ kind, hidden }) => kind === 'visual' && !hidden)
    .flatMap(({ id }) => {
      const clips = document.clips.filter(
        (clip) => clip.trackId === id && hasPicture(document, clip),
      )
      const inOrder = clips.toSorted((one, other) => one.startSec - other.startSec)
      return inOrder.map((clip, index) => ({ clip, spans: uncovered(clip, inOrder, index) }))
    })
    .filter(({ spans }) => spans.length > 0)

/** One that has lost its file covers no other. */
const hasPicture = (document: EditorDocument, { text, shape, assetId }: EditorClip) =>
  Boolean(text ?? shape) || ['video', 'image'].includes(findAsset(document, assetId)?.kind ?? '')

/** Of clips that overlap on a lane, the one that began last is seen. */
function uncovered(clip: EditorClip, lane: EditorClip[], index: number): Span[] {
  let spans = [{ startSec: clip.startSec, endSec: endOf(clip) }]
  for (let at = index + 1; at < lane.length; at++) {
    const later = lane[at] as EditorClip
    if (later.startSec >= endOf(clip)) break
    spans = spans
      .flatMap(({ startSec, endSec }) => [
        { startSec, endSec: Math.min(endSec, later.startSec) },
        { startSec: Math.max(startSec, endOf(later)), endSec },
      ])
      .filter(({ startSec, endSec }) => startSec < endSec)
  }
  return spans
}

const isWithin = ({ startSec, endSec }: Span, frame: number) =>
  frameAt(startSec) <= frame && frame < frameAt(endSec)

/** What is seen in a frame of the video, from the lowest to the highest. */
export const shownIn = (document: EditorDocument, frame: number): EditorClip[] =>
  shownClips(document)
    .filter(({ spans }) => spans.some((span) => isWithin(span, frame)))
    .map(({ clip }) => clip)

/** Whether a clip makes a sound, if its file has one. */
export const isHeard = (document: EditorDocument, clip: EditorClip): boolean =>
  isTimedAsset(findAsset(document, clip.assetId)) &&
  !clip.silent &&
  !clip.freeze &&
  findTrack(document, clip.trackId)?.muted === false

export const heardIn = (document: EditorDocument, frame: number): EditorClip[] =>
  document.clips.filter(
    (clip) =>
      isHeard(document, clip) && isWithin({ startSec: clip.startSec, endSec: endOf(clip) }, frame),
  )

/** Where the video ends: with the last clip that is seen or heard. 0 when there is none. */
export const videoEndSec = (document: EditorDocument): number =>
  Math.max(
    0,
    ...shownClips(document).map(({ clip }) => endOf(clip)),
    ...document.clips.filter((clip) => isHeard(document, clip)).map(endOf),
  )
