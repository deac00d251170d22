import { DEFAULT_SAMPLE_RATE } from '../../../common/media'

/** A number as FFmpeg's filters read it, in its shortest form. */
export const rounded = (value: number, decimals = 3) => String(Number(value.toFixed(decimals)))

/** A time as FFmpeg reads it, to the microsecond. */
export const secondsArg = (value: number) => rounded(value, 6)

/**
 * Filters that mix neighbouring pixels. What is transparent has colours too, which would else get into the edges
 * of what is seen. Without them, all planes have one size.
 */
export const mixSeen = (filters: string) =>
  `premultiply=inplace=1,${filters},format=yuva444p,unpremultiply=inplace=1,format=yuva420p`

/**
 * Goes before an input, whose first filter has to bring all pictures to one size. Where they change theirs, FFmpeg
 * would else start all filters anew, and lose what these have read of other inputs.
 */
export const KEEP_FILTERS = ['-reinit_filter', '0']

/** Scales a picture until it covers the frame, cuts off the rest, and makes its pixels square. */
export const coverConformVf = (width: number, height: number) =>
  [
    `scale=w='max(${width},${height}*dar)':h='max(${height},${width}/dar)'`,
    `crop=${width}:${height},setsar=1`,
  ].join()

/** The last picture stays as long as anybody reads on. */
export const HOLD_LAST = 'tpad=stop=-1:stop_mode=clone'

/**
 * Plays a sound faster or slower at the same pitch; one stage can at most double or halve it. Each plays
 * half a window too early, which at this rate is 1024 samples.
 */
export function atempoChain(speed: number) {
  const stage = (factor: string) => `adelay=1024S:all=1,atempo=${factor}`
  const stages = [`aresample=${DEFAULT_SAMPLE_RATE}`]
  let left = speed
  for (; left > 2 + 1e-9; left /= 2) stages.push(stage('2.0'))
  for (; left > 0 && left < 0.5 - 1e-9; left *= 2) stages.push(stage('0.5'))
  return [...stages, stage(rounded(left, 6))].join()
}
