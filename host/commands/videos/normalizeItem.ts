import { stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Effect } from 'effect'
import type { HwInfo } from '../../../common/media'
import type {
  NormalizeAudioInput,
  NormalizeItem,
  NormalizeVideoInput,
} from '../../../common/videos'
import type { CancelledError, FfmpegError } from '../../lib/errors'
import { log } from '../../lib/log'
import { having, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import { writeWhole } from '../../lib/media/wholeFile'
import { tryIo } from '../../lib/tryIo'
import { readyFolder } from '../../lib/whileAnswering'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { finishedTracks, SOME_SOUND } from '../../services/finishedTracks'
import { EncodedClips } from './EncodedClips'
import {
  buildAudioCopyArgs,
  buildAudioNormalizeArgs,
  buildVideoCopyArgs,
  buildVideoNormalizeArgs,
  COMMON_FORMAT,
  COMMON_SOUND,
  checkAudioMatchesTarget,
  checkVideoMatchesTarget,
  describeSource,
  type Encoding,
  type SoundFormat,
  type Source,
  shouldLoudnorm,
} from './normalizeArgs'
import type { VideoFormat } from './pictureArgs'

/** One clip or voice-over. Without a format it gets the common one, in which all can be joined. */
export type Wanted = Pick<NormalizeItem, 'media_type'> & NormalizeVideoInput & NormalizeAudioInput

/** Runs FFmpeg on a source that lasts `secs`. */
export type RunFfmpeg = (args: string[], secs: number | null) => Attempt
/** Encodes into the file that the item's output is to become. */
type Encode = (args: string[]) => Attempt
type Attempt = Effect.Effect<void, FfmpegError | CancelledError>

/** Answers how long the result lasts, and whether nothing had to be encoded. */
export const normalizeItem = Effect.fnUntraced(function* (
  { input_path, output_path, media_type, ...format }: Wanted,
  encoder: Effect.Effect<HwInfo>,
  runFfmpeg: RunFfmpeg,
) {
  yield* readyFolder(dirname(output_path))
  const runner = yield* FfmpegRunner
  const isVideo = media_type === 'video'
  const inspection = yield* runner.inspect(input_path).pipe(having(isVideo ? 'video' : 'audio'))
  const source = describeSource(input_path, inspection)
  const { pictureSecs, soundSecs } = inspection.read
  return yield* writeWhole(output_path, (partial) => {
    const encode: Encode = (args) =>
      runner.inTurn(runFfmpeg([...args, partial], isVideo ? pictureSecs : soundSecs))
    return isVideo
      ? normalizePicture(source, { ...COMMON_FORMAT, ...format }, partial, encoder, encode)
      : normalizeSound(source, { ...COMMON_SOUND, ...format }, partial, encode)
  })
})

const normalizePicture = Effect.fnUntraced(function* (
  source: Source,
  format: VideoFormat,
  output: string,
  encoder: Effect.Effect<HwInfo>,
  encode: Encode,
) {
  const planned = { pictureSecs: source.pictureSecs, soundSecs: source.pictureSecs }
  const check = finishedTracks(output, planned, SOURCE_TOLERANCE_SECS)

  if (checkVideoMatchesTarget(source, format) && source.isJoinable) {
    yield* withOrWithoutLoudnorm(source, (loudnorm) => encode(buildVideoCopyArgs(source, loudnorm)))
    return { secs: (yield* check).pictureSecs, wasCopied: true }
  }

  const clips = yield* EncodedClips
  const best = bestEncoding(source, format, yield* encoder)
  const { result, wasKept } = yield* clips.makeOnce(
    Effect.map(
      tryIo(() => stat(source.path)),
      ({ size, mtimeMs }) => [size, mtimeMs, buildVideoNormalizeArgs(source, best)],
    ),
    output,
    encodeVideoNormalized(source, best, encode),
    check,
  )
  return { secs: result.pictureSecs, wasCopied: wasKept }
})

const normalizeSound = Effect.fnUntraced(function* (
  source: Source,
  format: SoundFormat,
  output: string,
  encode: Encode,
) {
  const wasCopied = checkAudioMatchesTarget(source, format)
  yield* encode(wasCopied ? buildAudioCopyArgs(source) : buildAudioNormalizeArgs(source, format))
  const { soundSecs } = yield* finishedTracks(output, SOME_SOUND, SOURCE_TOLERANCE_SECS)
  return { secs: soundSecs, wasCopied }
})

const bestEncoding = (source: Source, format: VideoFormat, encoder: HwInfo): Encoding => ({
  format,
  encoder,
  hwDecode: encoder.hw_encoder !== 'None',
  toneMap: source.colours.isHdr,
  loudnorm: shouldLoudnorm(source),
})

/** A hardware encoder stays in use when its decoder can't read the clip. */
const encodeVideoNormalized = (source: Source, best: Encoding, encode: Encode) =>
  withOrWithout('hwaccel decode', source, best.hwDecode, (hwDecode) =>
    // Not every FFmpeg can map the colours.
    withOrWithout('tone mapping', source, best.toneMap, (toneMap) =>
      withOrWithoutLoudnorm(source, (loudnorm) =>
        encode(buildVideoNormalizeArgs(source, { ...best, hwDecode, toneMap, loudnorm })),
      ),
    ),
  )

/** Evens out the loudness where that works; it fails on some sounds. */
const withOrWithoutLoudnorm = (source: Source, attempt: (loudnorm: boolean) => Attempt) =>
  withOrWithout('loudnorm', source, shouldLoudnorm(source), attempt)

function withOrWithout(
  aid: string,
  { path }: Source,
  wanted: boolean,
  attempt: (withAid: boolean) => Attempt,
) {
  if (!wanted) return attempt(false)
  return attempt(true).pipe(
    Effect.catchTag('FfmpegError', (error) => {
      log.warn(`[normalize] retrying ${path} without ${aid} (${error.message})`)
      return attempt(false)
    }),
  )
}
