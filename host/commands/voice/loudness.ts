import type { SpeechSpan } from '../../../common/speech'

/** One value for each `hopSec`; what is left at the end has none. */
export function rmsEnvelope(samples: Float32Array, sampleRate: number, hopSec: number) {
  const hop = Math.max(1, Math.round(sampleRate * hopSec))
  return Array.from({ length: Math.floor(samples.length / hop) }, (_, index) => {
    let squares = 0
    for (const sample of samples.subarray(index * hop, (index + 1) * hop)) squares += sample ** 2
    return Number(Math.sqrt(squares / hop).toFixed(5))
  })
}

/** A minute would take 8 GB of memory. */
const LONGEST_PIECE_SECS = 30
const PAUSE_SECS = 0.2

/** Divides a long recording where it is quietest, so that no word is cut. */
export function splitAtPauses(samples: Float32Array, sampleRate: number) {
  const loudness = rmsEnvelope(samples, sampleRate, PAUSE_SECS)
  const longest = LONGEST_PIECE_SECS / PAUSE_SECS
  const starts = [0]
  for (let start = 0; loudness.length - start > longest; ) {
    const secondHalf = loudness.slice(start + longest / 2, start + longest)
    start += longest / 2 + secondHalf.indexOf(Math.min(...secondHalf))
    starts.push(Math.round(start * PAUSE_SECS * sampleRate))
  }
  return starts.map((start, index) => ({
    startSec: start / sampleRate,
    samples: samples.subarray(start, starts[index + 1]),
  }))
}

const HOP_SECS = 0.02
/** How loud speech begins, as a share of the loudest sound. */
const QUIET = 0.1
const LONGEST_TOKEN_SECS = 0.4

/**
 * Some recognisers time the first word of a piece at its very start, however long nobody speaks. It then
 * moves up to the first sound. Where that goes on until the next word, it may be music, and the word moves
 * close to that one.
 */
export function firstAtItsSound(times: number[], samples: Float32Array, sampleRate: number) {
  const [first = 0, next, ...others] = times
  if (times.length === 0 || first > LONGEST_TOKEN_SECS / 2) return times
  const loudness = rmsEnvelope(samples, sampleRate, HOP_SECS)
  const quiet = QUIET * Math.max(...loudness)
  const start = Math.max(first, HOP_SECS * loudness.findIndex((value) => value >= quiet))
  if (next === undefined) return [start]
  const between = loudness.slice(Math.round(start / HOP_SECS), Math.round(next / HOP_SECS))
  const hasPause = between.some((value) => value < quiet)
  const latest = hasPause ? start : Math.max(start, next - LONGEST_TOKEN_SECS)
  return [Math.min(next, latest), next, ...others]
}

/** So much of the time, those who only speak are hardly heard: between their words, and within some. */
const QUIET_SHARE = 0.08

/** Whether something plays on while words are said, as in a song. */
export function isOverMusic(samples: Float32Array, sampleRate: number, spans: SpeechSpan[]) {
  const from = Math.min(...spans.map(({ startSec }) => startSec))
  const to = Math.max(...spans.map(({ endSec }) => endSec))
  const spoken = samples.subarray(Math.round(from * sampleRate), Math.round(to * sampleRate))
  const loudness = rmsEnvelope(spoken, sampleRate, HOP_SECS).sort((one, other) => one - other)
  const at = (share: number) => loudness[Math.floor(share * loudness.length)] ?? 0
  return at(QUIET_SHARE) > QUIET * at(0.9)
}
