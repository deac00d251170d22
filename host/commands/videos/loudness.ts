import { Effect } from 'effect'
import type { MediaInfo } from '../../../common/media'
import { FfmpegError } from '../../lib/errors'
import { rounded } from '../../lib/media/filters'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import type { Source } from './normalizeArgs'

const SHORTEST_SECS = 3

/** Short sounds are left as loud as they are: their loudness can't be told. */
export const shouldLoudnorm = ({ audio_codec, duration_secs }: MediaInfo) =>
  audio_codec !== null && duration_secs >= SHORTEST_SECS

/** In LUFS. */
const WANTED = -16
/** In decibels. With more, the hiss of a clip in which nobody speaks gets as loud as speech. */
const MOST_RAISED = 10

const loudnorm = (target: string) => `loudnorm=I=${target}:TP=-1.5:LRA=11`

/** Stands for the filter before it is known how loud the sound is. */
export const SOME_LOUDNORM = loudnorm(`min(${WANTED},+${MOST_RAISED})`)

/** The filter that evens out the sound of a clip. To find it, the sound is read, as far as it is wanted. */
export const findLoudnorm = Effect.fnUntraced(function* (source: Source) {
  const { path, soundIndex, pictureSecs } = source
  const runner = yield* FfmpegRunner
  let told = ''
  const args = [
    ...['-v', 'info', '-nostats'],
    ...(pictureSecs === null ? [] : ['-t', String(Math.max(pictureSecs, SHORTEST_SECS))]),
    ...[
      '-i',
      path,
      '-map',
      `0:${soundIndex}`,
      '-af',
      'ebur128=framelog=verbose',
      '-f',
      'null',
      '-',
    ],
  ]
  const onStderr = (text: string) => {
    told += text
  }
  yield* runner.readOutput(args, { onStderr })
  const [, loudness] = / I: +(-?[\d.]+) LUFS/.exec(told) ?? []
  if (loudness) return loudnorm(rounded(Math.min(WANTED, Number(loudness) + MOST_RAISED)))
  return yield* new FfmpegError({ message: `${path} has no loudness`, isOfFilter: true })
})
