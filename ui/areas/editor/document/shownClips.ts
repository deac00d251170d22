import type { EditorClip } from '../../../../common/editor'
import { frameAt } from '../../../../common/editor/frames'
import { hides } from './clipPlace'
import { endOf } from './clipTimes'
import { type EditorDocument, findAsset, findTrack, isTimedAsset } from './editorDocument'
import { framesInPlace, stillClip } from './heldClips'

// What is seen and heard of a document, in the preview as in the exported file.

/** Some seconds of the timeline. */
export interface Span {
  startSec: number
  endSec: number
}

/** A clip that is seen or heard, and when. */
export interface ShownClip {
  clip: EditorClip
  spans: Span[]
  /** It only stands still beneath the next one of this list, which comes or goes. */
  isHeld?: boolean
}

const cached = <Value>(find: (document: EditorDocument) => Value) => {
  const known = new WeakMap<EditorDocument, Value>()
  return (document: EditorDocument): Value => {
    const found = known.get(document) ?? find(document)
    known.set(document, found)
    return found
  }
}

/** All clips that are seen at some time, from the lowest to the highest. */
export const shownClips = cached((document): ShownClip[] =>
  document.tracks
    .toReversed()
    .filter(({ kind, hidden }) => kind === 'visual' && !hidden)
    .flatMap(({ id }) => {
      const lane = picturesOn(document, id)
      const edges = edgesOf(lane)
      return lane.flatMap((shown) => [...heldBeneath(document, shown, edges), shown])
    }),
)

function picturesOn(document: EditorDocument, trackId: string): ShownClip[] {
  const clips = document.clips.filter(
    (clip) => clip.trackId === trackId && hasPicture(document, clip),
  )
  const inOrder = clips.toSorted((one, other) => one.startSec - other.startSec)
  return inOrder
    .map((clip, index) => ({ clip, spans: uncovered(clip, inOrder, index) }))
    .filter(({ spans }) => spans.length > 0)
}

/** One that has lost its file covers no other. */
const hasPicture = (document: EditorDocument, { text, shape, assetId }: EditorClip) =>
  Boolean(text ?? shape) || ['video', 'image'].includes(findAsset(document, assetId)?.kind ?? '')

/** What is left of these times when a clip takes its own. */
export const withoutClip = (spans: Span[], clip: EditorClip): Span[] =>
  spans
    .flatMap(({ startSec, endSec }) => [
      { startSec, endSec: Math.min(endSec, clip.startSec) },
      { startSec: Math.max(startSec, endOf(clip)), endSec },
    ])
    .filter(({ startSec, endSec }) => startSec < endSec)

/** Of clips that overlap on a lane, the one that began last is seen. */
function uncovered(clip: EditorClip, lane: EditorClip[], index: number): Span[] {
  let spans = [{ startSec: clip.startSec, endSec: endOf(clip) }]
  for (let at = index + 1; at < lane.length; at++) {
    const later = lane[at] as EditorClip
    if (later.startSec >= endOf(clip)) break
    spans = withoutClip(spans, later)
  }
  return spans
}

const isWithin = ({ startSec, endSec }: Span, frame: number) =>
  frameAt(startSec) <= frame && frame < frameAt(endSec)

const isOn = ({ spans }: ShownClip, frame: number) => spans.some((span) => isWithin(span, frame))

/** Which clips of a lane begin to be seen with a frame, and which are seen until then. */
function edgesOf(lane: ShownClip[]) {
  const beginning = new Map<number, EditorClip>()
  const ending = new Map<number, EditorClip>()
  for (const { clip, spans } of lane) {
    for (const { startSec, endSec } of spans) {
      const [first, end] = [frameAt(startSec), frameAt(endSec)]
      if (first === end) continue
      beginning.set(first, clip)
      ending.set(end, clip)
    }
  }
  return { beginning, ending }
}

/**
 * What is seen beneath a film or photo while it comes and goes: the one before it as that looked last, and the one
 * after it as that looks first.
 */
function heldBeneath(
  document: EditorDocument,
  { clip, spans }: ShownClip,
  { beginning, ending }: ReturnType<typeof edgesOf>,
): ShownClip[] {
  const asset = findAsset(document, clip.assetId)
  const [from, to] = [spans[0], spans.at(-1)]
  if (!asset || !from || !to) return []

  const hold = (neighbour: 'before' | 'after', sec: number, first: number, end: number) => {
    if (first >= end) return []
    const [below, frame] =
      neighbour === 'before' ? [ending.get(first), first - 1] : [beginning.get(end), end]
    const belowAsset = below && findAsset(document, below.assetId)
    if (!belowAsset) return []
    const held = stillClip(below, frame, sec, { first, end })
    if (held.transform.opacity < 0.01) return []
    if (!hides(clip, asset, held, belowAsset)) {
      // What stays in sight beside the other one goes softly too, or comes so.
      const fade = neighbour === 'before' ? 'fadeOutSec' : 'fadeInSec'
      held[fade] = held.durationSec / 2
    }
    return [{ clip: held, spans: [{ startSec: held.startSec, endSec: endOf(held) }], isHeld: true }]
  }
  const inPlace = framesInPlace(clip)
  const leaving = Math.max(inPlace.end, frameAt(to.startSec))
  const there = Math.min(inPlace.first, frameAt(from.endSec))
  return [
    ...hold('after', to.endSec, leaving, frameAt(to.endSec)),
    ...hold('before', from.startSec, frameAt(from.startSec), there),
  ]
}

/** What the user sees in a frame of the video, from the lowest to the highest. */
export const shownIn = (document: EditorDocument, frame: number): EditorClip[] =>
  drawnIn(document, frame)
    .filter(({ isHeld }) => !isHeld)
    .map(({ clip }) => clip)

/** The same with what only stands still beneath others. */
export const drawnIn = (document: EditorDocument, frame: number): ShownClip[] =>
  shownClips(document).filter((shown) => isOn(shown, frame))

/** All clips that make a sound, if their files have one. Of films that overlap on a lane, only the seen one does. */
export const heardClips = cached((document): ShownClip[] => {
  const lanes = new Map(
    document.tracks
      .filter(({ kind }) => kind === 'visual')
      .map(({ id }) => [id, picturesOn(document, id)]),
  )
  return document.clips
    .filter((clip) => makesSound(document, clip))
    .map((clip) => {
      const lane = hasPicture(document, clip) ? lanes.get(clip.trackId) : undefined
      const whole = { startSec: clip.startSec, endSec: endOf(clip) }
      return { clip, spans: lane ? (lane.find((one) => one.clip === clip)?.spans ?? []) : [whole] }
    })
    .filter(({ spans }) => spans.length > 0)
})

const makesSound = (document: EditorDocument, clip: EditorClip) =>
  isTimedAsset(findAsset(document, clip.assetId)) &&
  !clip.silent &&
  !clip.freeze &&
  findTrack(document, clip.trackId)?.muted === false

export const heardIn = (document: EditorDocument, frame: number): EditorClip[] =>
  heardClips(document)
    .filter((heard) => isOn(heard, frame))
    .map(({ clip }) => clip)

/** Where the video ends: with the last clip that is seen or heard. 0 when there is none. */
export const videoEndSec = cached((document): number =>
  Math.max(0, ...[...shownClips(document), ...heardClips(document)].map(({ clip }) => endOf(clip))),
)
