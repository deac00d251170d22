import { Effect } from 'effect'
import type { ProbedStream } from '../lib/media/probeResult'
import { FfmpegRunner } from './FfmpegRunner'

/** In FFmpeg's names of the formats that know transparency. */
const CLEAR_FORMAT = /yuva|gbrap|rgba|argb|bgra|abgr|pal8|^ya/

export const hasClearFormat = ({ pix_fmt = '' }: ProbedStream = {}) => CLEAR_FORMAT.test(pix_fmt)

/** FFmpeg's own decoders leave out what is transparent in these. Not every FFmpeg has the others. */
const CLEAR_DECODERS: Record<string, string | undefined> = { vp8: 'libvpx', vp9: 'libvpx-vp9' }

/** Whether pictures of a film may be transparent in places, and the options for its input by which they stay so. */
export const transparencyOf = Effect.fnUntraced(function* (path: string, track: ProbedStream = {}) {
  const { index, codec_name = '', tags } = track
  const decoder = tags?.alpha_mode === '1' && CLEAR_DECODERS[codec_name]
  if (!decoder) return { mayBeClear: hasClearFormat(track), decoder: [] }
  const args = [`-c:${index}`, decoder]
  const firstPicture = ['-i', path, '-map', `0:${index}`, '-frames:v', '1', '-f', 'null', '-']
  const runner = yield* FfmpegRunner
  return yield* runner.runSimple([...args, ...firstPicture]).pipe(
    Effect.as({ mayBeClear: true, decoder: args }),
    Effect.catch(() => Effect.succeed({ mayBeClear: false, decoder: [] })),
  )
})
