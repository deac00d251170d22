import { capitalizeFirstVi } from '../../../timeline/text/capitalizeFirstVi'
import type { DrawnText } from '../../../timeline/text/drawText'
import { TEXT_FONT_STACK } from '../../../timeline/text/videoFont'
import { formatTimecode } from '../../../timeline/times'
import type { BarPart } from '../../../timeline/useBarDrag'
import { maxWidthAt, type TextLook } from './textLook'

/** What was said, and what the user adds. Later lanes lie above earlier ones. */
export const TEXT_LANES = ['caption', 'text'] as const
export type TextLane = (typeof TEXT_LANES)[number]

/** A text that one video shows for a time of its own. Those of a lane follow each other. */
export interface TextClip {
  id: string
  lane: TextLane
  text: string
  /** In seconds of the video, as is `endSec`. */
  startSec: number
  endSec: number
  look: TextLook
}

export type ClipTimes = Pick<TextClip, 'startSec' | 'endSec'>

export const MIN_TEXT_CLIP_SEC = 0.3
const USUAL_SEC = 2

export const sortTextClips = (clips: TextClip[]) =>
  clips.toSorted(
    (one, other) =>
      TEXT_LANES.indexOf(one.lane) - TEXT_LANES.indexOf(other.lane) ||
      one.startSec - other.startSec,
  )

/** Clips with finer times could be dragged over each other. */
export const toHundredths = (sec: number) => Math.round(sec * 100) / 100

/** As in 00:01.2 - 00:03.0. */
export const formatClipTimes = ({ startSec, endSec }: ClipTimes) =>
  [startSec, endSec].map((sec) => formatTimecode(sec).padStart(7, '0')).join(' - ')

/** Whether there is anything of it to see. */
export const isClipVisible = ({ text, startSec, endSec }: TextClip) =>
  text.trim() !== '' && endSec > startSec

export const isClipAt = ({ startSec, endSec }: ClipTimes, sec: number) =>
  startSec <= sec && sec < endSec

export const textSpecOf = ({ text, look: { x, y, ...look } }: TextClip): DrawnText => ({
  ...look,
  content: text,
  maxWidth: maxWidthAt({ x, y }),
  fontFamily: TEXT_FONT_STACK,
})

/** Where a lane has room for a new text: from this second on, or after the text that shows then. */
export function roomForClip(
  clips: TextClip[],
  { lane, sec, duration }: { lane: TextLane; sec: number; duration: number },
): ClipTimes | null {
  const own = clips.filter((clip) => clip.lane === lane)
  const startSec = own.find((clip) => isClipAt(clip, sec))?.endSec ?? toHundredths(sec)
  const next = own.map((clip) => clip.startSec).filter((start) => start >= startSec)
  const endSec = Math.min(duration, startSec + USUAL_SEC, ...next)
  return endSec - startSec < MIN_TEXT_CLIP_SEC ? null : { startSec, endSec }
}

/** Two clips that follow each other, each with its share of the words; null where one is too short. */
export function splitTextClip(clip: TextClip, at: number): [TextClip, TextClip] | null {
  const sec = toHundredths(at)
  const { startSec, endSec, text } = clip
  if (sec - startSec < MIN_TEXT_CLIP_SEC || endSec - sec < MIN_TEXT_CLIP_SEC) return null
  const words = text.trim().split(/\s+/)
  const share = Math.round((words.length * (sec - startSec)) / (endSec - startSec))
  const count = Math.min(Math.max(1, share), words.length - 1)
  const isOneWord = words.length < 2
  return [
    { ...clip, endSec: sec, text: isOneWord ? text : words.slice(0, count).join(' ') },
    {
      ...clip,
      id: crypto.randomUUID(),
      startSec: sec,
      text: isOneWord ? text : capitalizeFirstVi(words.slice(count).join(' ')),
    },
  ]
}

/** What is too long for its room begins where that does. */
const clamp = (sec: number, min: number, max: number) => Math.max(Math.min(sec, max), min)

/** The times of a clip that is dragged by so many seconds; it stays between its neighbours. */
export function dragClip(
  clips: TextClip[],
  clip: TextClip,
  { part, by, duration }: { part: BarPart; by: number; duration: number },
): ClipTimes {
  const { startSec, endSec } = clip
  const { min, max } = neighbourBounds(clips, clip, duration)
  if (part === 'start') {
    const latest = endSec - MIN_TEXT_CLIP_SEC
    return { startSec: toHundredths(clamp(startSec + by, min, latest)), endSec }
  }
  if (part === 'end') {
    const earliest = startSec + MIN_TEXT_CLIP_SEC
    return { startSec, endSec: toHundredths(clamp(endSec + by, earliest, max)) }
  }
  const length = endSec - startSec
  const moved = toHundredths(clamp(startSec + by, min, max - length))
  return { startSec: moved, endSec: toHundredths(moved + length) }
}

/** Times that were reckoned differ by less. */
const SAME_SEC = 1e-6

/** How early a clip may start and how late it may end. */
function neighbourBounds(clips: TextClip[], clip: TextClip, duration: number) {
  const others = clips.filter(({ id, lane }) => lane === clip.lane && id !== clip.id)
  const ends = others.map(({ endSec }) => endSec).filter((end) => end <= clip.startSec + SAME_SEC)
  const starts = others
    .map(({ startSec }) => startSec)
    .filter((start) => start >= clip.endSec - SAME_SEC)
  return { min: Math.max(0, ...ends), max: Math.min(duration, ...starts) }
}
