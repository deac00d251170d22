import type { EditorClip, KaraokeWord } from '../../../../../common/editor'
import type { CaptionSegment, SpeechSpan } from '../../../../../common/speech'

/** Something that is said, in seconds of the timeline. */
export interface NarrationLine {
  text: string
  startSec: number
  durationSec: number
  /** Their times count from the start of the line. */
  words?: KaraokeWord[]
  /** It may be sung. */
  isOverMusic?: boolean
}

const SHORTEST_LINE_SEC = 0.3

/** What is said in the part of its file that a clip plays. */
export function mapSegmentsToTimeline(
  { startSec, inSec, outSec, speed }: EditorClip,
  segments: CaptionSegment[],
): NarrationLine[] {
  const rate = speed > 0 ? speed : 1
  const onTimeline = (sec: number) => startSec + (sec - inSec) / rate
  /** So a word that was cut in two is said once: where most of it is. */
  const isPlayed = (word: SpeechSpan) => {
    const middle = (word.startSec + word.endSec) / 2
    return inSec <= middle && middle < outSec
  }
  return segments.flatMap((segment) => {
    const known = segment.words?.length ? segment.words : undefined
    const played = known?.filter(isPlayed)
    const isWhole = played?.length === known?.length
    const text = isWhole ? segment.text.trim() : played?.map((word) => word.text).join(' ')
    const [from, to] = [Math.max(segment.startSec, inSec), Math.min(segment.endSec, outSec)]
    if (!text || to <= from) return []
    const start = onTimeline(from)
    const length = Math.max(SHORTEST_LINE_SEC, (to - from) / rate)
    const words = played?.map((word) => ({
      text: word.text,
      startSec: Math.max(0, onTimeline(word.startSec) - start),
      endSec: Math.min(length, onTimeline(word.endSec) - start),
    }))
    return { text, startSec: start, durationSec: length, ...(words && { words }) }
  })
}
