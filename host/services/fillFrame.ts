import { Effect } from 'effect'
import { COMMON_MARKS, coloursOf, TONE_MAP } from '../lib/media/colours'
import { coverConformVf } from '../lib/media/filters'
import { mainTracks, type ProbeOutput } from '../lib/media/probeResult'
import { canToneMap } from './FfmpegRunner'

/**
 * The filters with which a video fills a frame, in the colours of usual screens. Those of HDR stay
 * where they can't be mapped.
 */
export const fillFrame = Effect.fnUntraced(function* (
  path: string,
  source: ProbeOutput,
  width: number,
  height: number,
) {
  const fitted = coverConformVf(width, height)
  const { matrix, isFullRange, isHdr } = coloursOf(mainTracks(source).video)
  if (isHdr) {
    return (yield* canToneMap(['-i', path])) ? `${fitted},${TONE_MAP},${COMMON_MARKS}` : fitted
  }
  // Copies each frame even where it changes nothing.
  const converted = `,scale=in_color_matrix=${matrix}:out_color_matrix=bt709:out_range=tv`
  return `${fitted}${matrix === 'bt709' && !isFullRange ? '' : converted},${COMMON_MARKS}`
})
