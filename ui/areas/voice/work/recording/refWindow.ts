import type { SttAnalysis } from '../../../../../common/speech'
import { groupTranscriptWords, type TranscriptWord } from './transcript'

/** What the service takes as a sample of a voice, in seconds. */
export const SHORTEST_CLIP_SECS = 8
export const LONGEST_CLIP_SECS = 10

/** The part of a recording that becomes the sample. */
export interface RefWindow {
  startSec: number
  endSec: number
}

export interface SourceAnalysis extends SttAnalysis {
  /** It reaches the end of the recording. */
  complete: boolean
}

/** Of the start of the speech and of the end of the recording, when compared with pauses. */
const EDGE_SECS = 1
const LEAD_SECS = 0.05
const SHORTEST_PAUSE_SECS = 0.04

/** The part between the two longest pauses that are as far apart as a sample is long. */
export function selectSpeechWindow({
  speech,
  durationSec,
  complete,
}: Pick<SourceAnalysis, 'speech' | 'durationSec' | 'complete'>): RefWindow | null {
  if (!speech?.[0]) return null
  const startSec = Math.max(0, speech[0].startSec - LEAD_SECS)
  const restSecs = durationSec - startSec
  if (complete && restSecs <= LONGEST_CLIP_SECS) {
    return restSecs < SHORTEST_CLIP_SECS ? null : { startSec, endSec: durationSec }
  }

  const pauses = speech.slice(1).flatMap((next, index) => {
    const from = speech[index]?.endSec ?? 0
    const width = next.startSec - from
    return width < SHORTEST_PAUSE_SECS ? [] : [{ sec: (from + next.startSec) / 2, width }]
  })
  const starts = [{ sec: startSec, width: EDGE_SECS }, ...pauses]
  const endsInSilence = complete && (speech.at(-1)?.endSec ?? 0) < durationSec
  const ends = endsInSilence ? [...pauses, { sec: durationSec, width: EDGE_SECS }] : pauses

  let best: (RefWindow & { width: number }) | null = null
  for (const start of starts) {
    for (const end of ends) {
      const secs = end.sec - start.sec
      const width = Math.min(start.width, end.width)
      if (secs < SHORTEST_CLIP_SECS || secs > LONGEST_CLIP_SECS) continue
      if (!best || width > best.width) best = { startSec: start.sec, endSec: end.sec, width }
    }
  }
  return best && { startSec: best.startSec, endSec: best.endSec }
}

const LATEST_FIRST_WORD_SECS = 0.8
const LEAD_IN_SECS = 0.8
/** How far the quiet before the first word may reach into it. */
const INTO_WORD_SECS = 0.15
const QUIET_KEPT_SECS = 0.05

/** The part from the quiet before the first word up to the quietest moment that makes it long enough. */
export function selectTokenWindow(analysis: SourceAnalysis): RefWindow | null {
  const { tokens, timestamps, rmsHopSec, durationSec, complete } = analysis
  if (tokens.length !== timestamps.length) return null
  const words = groupTranscriptWords(tokens, timestamps)
  if (words.length === 0) return null

  const startSec = startOfWords(analysis, words)
  const restSecs = durationSec - startSec
  if (restSecs < SHORTEST_CLIP_SECS) return null
  if (complete && restSecs <= LONGEST_CLIP_SECS) return { startSec, endSec: durationSec }

  const latestEnd = Math.min(durationSec, startSec + LONGEST_CLIP_SECS)
  const ends = framesOf(analysis, startSec + SHORTEST_CLIP_SECS, latestEnd)
  // Of equally quiet ones the last, for a longer sample.
  const end = quietest(ends.reverse().map(({ index }) => smoothed(analysis, index)))
  return end ? { startSec, endSec: (end.index + 0.5) * rmsHopSec } : null
}

function startOfWords(analysis: SourceAnalysis, words: TranscriptWord[]) {
  const firstSec = words[0]?.startSec ?? 0
  if (firstSec <= LATEST_FIRST_WORD_SECS) return 0
  const hop = analysis.rmsHopSec
  const earliest = Math.max(0, firstSec - LEAD_IN_SECS)
  const loudest = quietBelow(framesOf(analysis, firstSec, words.at(-1)?.lastSec ?? 0))
  const quiet = longestRun(
    framesOf(analysis, earliest, firstSec + INTO_WORD_SECS),
    ({ loudness }) => loudness < loudest,
  )
  const [from, to] = [quiet[0], quiet.at(-1)]
  if (from && to) return Math.max(from.index * hop, (to.index + 1) * hop - QUIET_KEPT_SECS)
  const pause = quietest(framesOf(analysis, earliest, firstSec))
  return pause ? (pause.index + 0.5) * hop : (earliest + firstSec) / 2
}

/** A piece of the loudness envelope. */
interface Frame {
  index: number
  loudness: number
}

type Envelope = Pick<SttAnalysis, 'rms' | 'rmsHopSec'>

/** Those whose centres lie between two times. */
function framesOf({ rms, rmsHopSec }: Envelope, fromSec: number, toSec: number): Frame[] {
  if (toSec <= fromSec || rmsHopSec <= 0) return []
  const from = Math.max(0, Math.ceil(fromSec / rmsHopSec - 0.5))
  const to = Math.floor(toSec / rmsHopSec - 0.5)
  return rms.slice(from, to + 1).map((loudness, offset) => ({ index: from + offset, loudness }))
}

/** As loud as it is on average there and in the two frames on each side. */
function smoothed({ rms }: Envelope, index: number): Frame {
  const around = rms.slice(Math.max(0, index - 2), index + 3)
  return { index, loudness: around.reduce((sum, loudness) => sum + loudness, 0) / around.length }
}

/** Tells the quiet between words from the words, by how loud these are. */
function quietBelow(frames: Frame[]) {
  const sorted = frames.map(({ loudness }) => loudness).sort((a, b) => a - b)
  const low = sorted[Math.floor(sorted.length * 0.1)] ?? 0
  const median = sorted[Math.floor(sorted.length / 2)] ?? 0
  return low + (median - low) * 0.3
}

/** The first of equally quiet ones. */
const quietest = (frames: Frame[]) =>
  frames.reduce<Frame | undefined>(
    (least, frame) => (least && least.loudness <= frame.loudness ? least : frame),
    undefined,
  )

/** The first of equally long ones. */
function longestRun(frames: Frame[], belongs: (frame: Frame) => boolean) {
  let longest: Frame[] = []
  let run: Frame[] = []
  for (const frame of frames) {
    run = belongs(frame) ? [...run, frame] : []
    if (run.length > longest.length) longest = run
  }
  return longest
}
