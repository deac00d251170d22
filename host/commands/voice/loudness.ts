/** One value for each `hopSec`; what is left at the end has none. */
export function rmsEnvelope(samples: Float32Array, sampleRate: number, hopSec: number) {
  const hop = Math.max(1, Math.round(sampleRate * hopSec))
  return Array.from({ length: Math.floor(samples.length / hop) }, (_, index) => {
    let squares = 0
    for (const sample of samples.subarray(index * hop, (index + 1) * hop)) squares += sample ** 2
    return Number(Math.sqrt(squares / hop).toFixed(5))
  })
}

const LONGEST_PIECE_SECS = 60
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
