import { stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Effect } from 'effect'
import type { HwInfo } from '../../../common/media'
import type {
  NormalizeAudioInput,
  NormalizeItem,
  NormalizeVideoInput,
} from '../../../common/videos'
import { FfmpegError } from '../../lib/errors'
import { log } from '../../lib/log'
import { fullLook } from '../../lib/media/quickLook'
import { having, SOURCE_TOLERANCE_SECS, WHOLE } from '../../lib/media/readThrough'
import { writeWhole } from '../../lib/media/wholeFile'
import { tryIo } from '../../lib/tryIo'
import { inFolder, readyFolder } from '../../lib/whileAnswering'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { finishedTracks, SOME_SOUND } from '../../services/finishedTracks'
import { findLevelling, SOME_LEVELLING, shouldLevel } from './loudness'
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
  describeUsual,
  type SoundFormat,
  type Source,
} from './normalizeArgs'
import type { VideoFormat } from './pictureArgs'

/** One clip or voice-over. Without a format it gets the common one, in which all can be joined. */
export type Wanted = Pick<NormalizeItem, 'media_type' | 'needed_secs'> &
  NormalizeVideoInput &
  NormalizeAudioInput

/** Clips are made in whole steps, so that the next batch may play a little more of them. */
const STEP_SECS = 2

/** Runs FFmpeg on a source that lasts `secs`. */
export type RunFfmpeg = (args: string[], secs: number | null) => Run
/** Encodes into the file that the item's output is to become. */
type Encode = (args: string[]) => Run
type Run = Effect.Effect<void, FfmpegError>

/** Answers how long the result lasts, and whether nothing had to be encoded. */
export const normalizeItem = Effect.fnUntraced(function* (
  { input_path, output_path, media_type, needed_secs, ...format }: Wanted,
  encoder: Effect.Effect<HwInfo>,
  runFfmpeg: RunFfmpeg,
) {
  yield* readyFolder(dirname(output_path))
  const runner = yield* FfmpegRunner
  if (media_type !== 'video') {
    const inspection = yield* runner.inspect(input_path).pipe(having('audio'))
    const source = describeSource(input_path, inspection)
    return yield* writeWhole(output_path, (partial) =>
      normalizeSound(source, { ...COMMON_SOUND, ...format }, partial, (args) =>
        runner.inTurn(runFfmpeg([...args, partial], inspection.read.soundSecs)),
      ),
    )
  }
  const source = yield* findPicture(input_path, needed_secs)
  return yield* writeWhole(output_path, (partial) =>
    normalizePicture(source, { ...COMMON_FORMAT, ...format }, partial, encoder, (args) =>
      runner.inTurn(runFfmpeg([...args, partial], source.pictureSecs)),
    ),
  )
})

const findPicture = Effect.fnUntraced(function* (path: string, neededSecs = WHOLE.end) {
  const end = Math.ceil(neededSecs / STEP_SECS) * STEP_SECS
  const usual = yield* inFolder(dirname(path), () => fullLook(path))
  const source = usual && describeUsual(usual, end)
  if (source) return source

  const runner = yield* FfmpegRunner
  // A little more, to know that the picture doesn't end before.
  const part = end < WHOLE.end ? { start: 0, end: end + SOURCE_TOLERANCE_SECS } : undefined
  const inspection = yield* runner.inspect(path, part).pipe(having('video'))
  return describeSource(path, inspection, end)
})

const normalizePicture = Effect.fnUntraced(function* (
  source: Source,
  format: VideoFormat,
  output: string,
  encoder: Effect.Effect<HwInfo>,
  encode: Encode,
) {
  if (checkVideoMatchesTarget(source, format) && source.isJoinable) {
    yield* encode(buildVideoCopyArgs(source))
    const { pictureSecs } = yield* checkClip(output, source.pictureSecs)
    return { secs: pictureSecs, wasCopied: true }
  }
  const best = bestEncoding(source, format, yield* encoder)
  const { result, wasKept } = yield* encodeVideoNormalized(source, best, output, encode)
  return { secs: result.pictureSecs, wasCopied: wasKept }
})

const checkClip = (path: string, secs: number | null) =>
  finishedTracks(path, { pictureSecs: secs, soundSecs: secs }, SOURCE_TOLERANCE_SECS)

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

const bestEncoding = (source: Source, format: VideoFormat, encoder: HwInfo) => ({
  format,
  encoder,
  hwDecode: encoder.hw_encoder !== 'None',
  toneMap: source.colours.isHdr,
  levelling: shouldLevel(source),
})

/** A hardware encoder stays in use when its decoder can't read the clip. */
const encodeVideoNormalized = Effect.fnUntraced(function* (
  source: Source,
  best: ReturnType<typeof bestEncoding>,
  output: string,
  encode: Encode,
) {
  const clips = yield* EncodedClips
  const levelling = yield* Effect.cached(findLevelling(source))
  const makeOnce = (encoding: typeof best) => {
    // A clip looks the same with either decoder, and begins the same however long it gets.
    const recipe = buildVideoNormalizeArgs(
      { ...source, pictureSecs: null },
      { ...encoding, hwDecode: false, levelling: encoding.levelling ? SOME_LEVELLING : null },
    )
    const make = Effect.gen(function* () {
      const found = encoding.levelling ? yield* levelling : null
      yield* encode(buildVideoNormalizeArgs(source, { ...encoding, levelling: found }))
    })
    return clips.makeOnce(
      Effect.map(
        tryIo(() => stat(source.path)),
        ({ size, mtimeMs }) => [size, mtimeMs, recipe],
      ),
      source.pictureSecs ?? WHOLE.end,
      output,
      make,
      (secs) => checkClip(output, secs < WHOLE.end ? secs : null),
    )
  }
  const withDecoder = (hwDecode: boolean) =>
    // Not every FFmpeg can map the colours.
    withOrWithout('tone mapping', source, best.toneMap, (toneMap) =>
      // Nor can every FFmpeg level a sound.
      withOrWithout('levelling', source, best.levelling, (levelling) =>
        makeOnce({ ...best, hwDecode, toneMap, levelling }),
      ),
    )
  return yield* withOrWithout('hwaccel decode', source, best.hwDecode, withDecoder)
})

type Attempt<A, E, R> = (withAid: boolean) => Effect.Effect<A, E | FfmpegError, R>

/** A filter is given up for its own failure alone: a full disk must not cost a clip its loudness. */
function withOrWithout<A, E, R>(
  aid: 'hwaccel decode' | 'tone mapping' | 'levelling',
  { path }: Source,
  wanted: boolean,
  attempt: Attempt<A, E, R>,
) {
  if (!wanted) return attempt(false)
  return attempt(true).pipe(
    Effect.catchIf(
      (error) =>
        error instanceof FfmpegError && (aid === 'hwaccel decode' || error.isOfFilter === true),
      (error) => {
        log.warn(`[normalize] retrying ${path} without ${aid} (${error})`)
        return attempt(false)
      },
    ),
  )
}
