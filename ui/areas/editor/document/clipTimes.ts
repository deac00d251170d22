import type { EditorClip } from '../../../../common/editor'
import { frameAt } from '../../../../common/editor/frames'

type Span = Pick<EditorClip, 'startSec' | 'durationSec'>

export const endOf = ({ startSec, durationSec }: Span) => startSec + durationSec

export const inOrder = (clips: EditorClip[]): EditorClip[] =>
  clips.toSorted((one, other) => one.startSec - other.startSec)

/** How long both are there. */
export const commonSec = (one: Span, other: Span): number =>
  Math.max(0, Math.min(endOf(one), endOf(other)) - Math.max(one.startSec, other.startSec))

/** Whether the playhead stands at a time. Where it has gone by itself, it may be a frame off. */
export const isPlayheadAt = (playheadSec: number, sec: number): boolean =>
  Math.abs(frameAt(playheadSec) - frameAt(sec)) <= 1

/** Times that were reckoned in different ways differ by less. */
export const SAME_SEC = 0.0001

/** A clip that begins with the next frame is already seen. */
const LEAD_SEC = 0.001

export const isActiveAt = (clip: Span, sec: number): boolean =>
  clip.startSec - LEAD_SEC <= sec && sec < endOf(clip)

/** What a lane shows at this time: of clips that overlap, the one that began last. */
export const activeClipOnLane = (
  clips: EditorClip[],
  trackId: string,
  sec: number,
): EditorClip | undefined =>
  clips
    .filter((clip) => clip.trackId === trackId && isActiveAt(clip, sec))
    .reduce<EditorClip | undefined>(
      (shown, clip) => (shown && shown.startSec > clip.startSec ? shown : clip),
      undefined,
    )

/** Where the last clip ends; 0 when there is none. */
export const timelineEndSec = (clips: Span[]): number => Math.max(0, ...clips.map(endOf))

export const laneEndSec = (clips: EditorClip[], trackId: string): number =>
  timelineEndSec(clips.filter((clip) => clip.trackId === trackId))

/** Which second of its file a clip shows at a time of the timeline. */
export function sourceTimeAt(clip: EditorClip, sec: number): number {
  if (clip.freeze) return clip.freeze.sourceSec
  const played = (sec - clip.startSec) * clip.speed
  return clip.reverse ? clip.outSec - played : clip.inSec + played
}
