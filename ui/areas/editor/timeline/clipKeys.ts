import type { EditorClip } from '../../../../common/editor'
import { endOf, SAME_SEC } from '../document/clipTimes'
import { type EditorDocument, findClip, primaryClip, select } from '../document/editorDocument'

/** Also the order in which clips that overlap cover each other, as they do in the video. */
export const byStart = (one: EditorClip, other: EditorClip) => one.startSec - other.startSec

const laneOf = ({ clips }: EditorDocument, trackId: string | undefined) =>
  clips.filter((clip) => clip.trackId === trackId).toSorted(byStart)

/** What is on in the middle of that clip, or else the nearest before or after it. */
function nearestTo({ startSec, durationSec }: EditorClip, clips: EditorClip[]) {
  const middle = startSec + durationSec / 2
  const distance = (clip: EditorClip) => Math.max(clip.startSec - middle, middle - endOf(clip), 0)
  return clips.reduce<EditorClip | undefined>(
    (nearest, clip) => (nearest && distance(nearest) < distance(clip) ? nearest : clip),
    undefined,
  )
}

/** Where a key leads from a clip; undefined where there is nothing, or for any other key. */
export function clipTowards(
  document: EditorDocument,
  from: EditorClip,
  key: string,
): EditorClip | undefined {
  const lane = laneOf(document, from.trackId)
  const at = lane.indexOf(from)
  if (key === 'ArrowLeft') return lane[at - 1]
  if (key === 'ArrowRight') return lane[at + 1]
  if (key === 'Home') return lane[0]
  if (key === 'End') return lane.at(-1)
  const track = document.tracks.findIndex(({ id }) => id === from.trackId)
  const others =
    key === 'ArrowUp'
      ? document.tracks.slice(0, track).toReversed()
      : key === 'ArrowDown'
        ? document.tracks.slice(track + 1)
        : []
  const clips = others.map(({ id }) => laneOf(document, id)).find(({ length }) => length > 0)
  return clips && nearestTo(from, clips)
}

/** The clip that Tab leads to: the selected one, or else what follows where the keyboard was last. */
export function clipForTab(document: EditorDocument, last?: EditorClip): EditorClip | undefined {
  const known = primaryClip(document) ?? findClip(document, last?.id ?? null)
  if (known) return known
  const lanes = [last?.trackId, ...document.tracks.map(({ id }) => id)]
  const clips = lanes.map((id) => laneOf(document, id)).find(({ length }) => length > 0) ?? []
  const from = (last?.startSec ?? 0) - SAME_SEC
  return clips.find(({ startSec }) => startSec > from) ?? clips.at(-1)
}

/** The last of them is the primary one, which commands are for. */
export const selectLast = (document: EditorDocument, id: string): EditorDocument => {
  const { selectedClipIds } = document
  const others = selectedClipIds.filter((selected) => selected !== id)
  return select(document, others.length < selectedClipIds.length ? [...others, id] : [id])
}

/** Selects all clips on the way to another one; whoever goes back to a selected one leaves them out again. */
export function selectOnTo(
  document: EditorDocument,
  from: EditorClip,
  to: EditorClip,
): EditorDocument {
  const lane = laneOf(document, from.trackId)
  const [start, end] = [lane.indexOf(from), lane.indexOf(to)]
  const between = lane.slice(Math.min(start, end) + 1, Math.max(start, end))
  const passed = [from, ...(end < 0 ? [] : between)].map(({ id }) => id)
  const { selectedClipIds } = document
  const others = selectedClipIds.filter((id) => id !== to.id && !passed.includes(id))
  const isBack = selectedClipIds.includes(to.id)
  return select(document, isBack ? [...others, to.id] : [...others, ...passed, to.id])
}
