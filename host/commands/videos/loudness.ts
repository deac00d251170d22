import { Effect } from 'effect'
import type { MediaInfo } from '../../../common/media'
import { FfmpegError } from '../../lib/errors'
import { rounded } from '../../lib/media/filters'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import type { Source } from './normalizeArgs'

const SHORTEST_SECS = 3

/** Short sounds are left as loud as they are: their loudness can't be told. */
export const shouldLevel = ({ audio_codec, duration_secs }: MediaInfo) =>
  audio_codec !== null && duration_secs >= SHORTEST_SECS

/** In LUFS. */
const WANTED = -16
/** In decibels. With more, the hiss of a clip in which nobody speaks gets as loud as speech. */
const MOST_RAISED = 10

/** The channels in which a clip is heard: joining more of them makes a voice quieter. */
const AS_HEARD = 'aformat=channel_layouts=stereo'

/**
 * Raises the whole clip by one gain in decibels, so that its hiss stays as far below its speech. Peaks that
 * get too high are turned down for a moment, also those between samples, hence the rate. The file is to
 * keep below -1.5 dB, and AAC may add as much. A shorter attack would distort bass.
 */
const levelling = (gain: string) => {
  const limiter = `alimiter=level_in=${gain}dB:limit=-3dB:attack=10:level=false:latency=true`
  return [AS_HEARD, 'aresample=192000', limiter].join()
}

/** Stands for the filter before it is known how loud the sound is. */
export const SOME_LEVELLING = levelling(`min(${WANTED}-loudness,${MOST_RAISED})`)

/** The filter that levels the sound of a clip. To find it, the sound is read, as far as it is wanted. */
export const findLevelling = Effect.fnUntraced(function* (source: Source) {
  const { path, soundIndex, pictureSecs } = source
  const runner = yield* FfmpegRunner
  let told = ''
  const args = [
    ...['-v', 'info', '-nostats'],
    ...(pictureSecs === null ? [] : ['-t', String(Math.max(pictureSecs, SHORTEST_SECS))]),
    ...['-i', path, '-map', `0:${soundIndex}`, '-af', `${AS_HEARD},ebur128`, '-f', 'null', '-'],
  ]
  const onStderr = (text: string) => {
    told += text
  }
  yield* runner.readOutput(args, { onStderr })
  const moments = Array.from(told.matchAll(/ M: *(-?[\d.]+)/g), ([, loudness]) => Number(loudness))
  if (moments.length > 0) {
    return levelling(rounded(Math.min(WANTED - loudnessOf(moments), MOST_RAISED), 1))
  }
  return yield* new FfmpegError({ message: `${path} has no loudness`, isOfFilter: true })
})

/** In tenths of a second: as long as a clap is heard in the moments of 0.4 s that FFmpeg tells of. */
const CLAP = 6

/**
 * As EBU R 128 has it: what is much quieter than the rest doesn't count. But then a clap would count alone
 * in a clip with quiet speech, so it is taken to be no louder than what lasts.
 */
function loudnessOf(moments: number[]) {
  const lasting = moments.toSorted((one, other) => other - one)[CLAP] ?? Number.POSITIVE_INFINITY
  const calm = moments.map((loudness) => Math.min(loudness, lasting))
  const least = meanOf(calm) - 10
  return meanOf(calm.filter((loudness) => loudness >= least))
}

const meanOf = (moments: number[]) => {
  const energy = moments.reduce((sum, loudness) => sum + 10 ** (loudness / 10), 0)
  return 10 * Math.log10(energy / moments.length)
}
