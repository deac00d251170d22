import { Effect, Exit } from 'effect'
import type {
  HwInfo,
  NormalizeBatchProgress,
  NormalizeItem,
  NormalizeResult,
} from '../../common/media'
import { FfmpegError } from '../lib/errors'
import { log } from '../lib/log'
import {
  buildAudioCopyArgs,
  buildAudioNormalizeArgs,
  buildVideoCopyArgs,
  buildVideoNormalizeArgs,
  checkAudioMatchesTarget,
  checkVideoMatchesTarget,
  describeSource,
  type Source,
  shouldLoudnorm,
} from '../lib/normalizeArgs'
import { intoTaskResult } from '../lib/taskResult'
import { finishedTracks, writeWhole } from '../lib/wholeFile'
import { FfmpegRunner } from '../services/FfmpegRunner'
import { HardwareAccel, recommendedConcurrency } from '../services/HardwareAccel'
import { asTask } from '../services/TaskState'

/** Seconds by which a source may be wrong about its own length. */
export const SOURCE_TOLERANCE_SECS = 0.5

/** Encodes into the file that the item's output is to become. */
type Encode = (args: string[]) => Attempt
type Attempt = Effect.Effect<void, FfmpegError>

/**
 * Brings clips and voice-overs to the one format in which they can be joined. The results keep the
 * order of the items; one that fails doesn't stop the others.
 */
export const normalizeBatch = (
  batchId: string,
  items: NormalizeItem[],
  onProgress: (progress: NormalizeBatchProgress) => void,
) =>
  asTask(`normalize-batch-${batchId}`, outputsOf(items), (task) =>
    Effect.gen(function* () {
      const hardware = yield* HardwareAccel
      // Tried out for the first clip that needs it; many batches only copy or hold sounds alone.
      const encoder = yield* Effect.cached(hardware.detectHwEncoder)

      let completed = 0
      let skipped = 0
      const finish = Effect.fnUntraced(function* (item: NormalizeItem) {
        const exit = yield* Effect.exit(task.untilCancelled(normalizeItem(item, encoder)))
        const output = Exit.isSuccess(exit) ? exit.value : null
        const result: NormalizeResult = {
          ...intoTaskResult(item.id, item.output_path, exit),
          duration_secs: output?.secs ?? null,
        }
        if (output?.wasCopied) skipped++
        completed++
        onProgress({ completed, total: items.length, skipped, result })
        return result
      })
      return yield* Effect.forEach(items, finish, { concurrency: recommendedConcurrency() })
    }),
  )

const outputsOf = (items: NormalizeItem[]) => items.map(({ output_path }) => output_path)

const normalizeItem = Effect.fnUntraced(function* (
  { input_path, output_path, media_type }: NormalizeItem,
  encoder: Effect.Effect<HwInfo>,
) {
  const runner = yield* FfmpegRunner
  const source = describeSource(input_path, yield* runner.inspect(input_path))
  return yield* writeWhole(output_path, (partial) => {
    const encode: Encode = (args) => runner.runSimple([...args, partial])
    return media_type === 'video'
      ? normalizePicture(source, partial, encoder, encode)
      : normalizeSound(source, partial, encode)
  })
})

const normalizePicture = Effect.fnUntraced(function* (
  source: Source,
  output: string,
  encoder: Effect.Effect<HwInfo>,
  encode: Encode,
) {
  if (source.video_codec === null) {
    return yield* new FfmpegError({ message: 'The file has no picture' })
  }
  const wasCopied = checkVideoMatchesTarget(source)
  yield* wasCopied
    ? withOrWithoutLoudnorm(source, (loudnorm) => encode(buildVideoCopyArgs(source, loudnorm)))
    : encodeVideoNormalized(source, yield* encoder, encode)
  const planned = { pictureSecs: source.pictureSecs, soundSecs: source.pictureSecs }
  const { pictureSecs } = yield* finishedTracks(output, planned, SOURCE_TOLERANCE_SECS)
  return { secs: pictureSecs, wasCopied }
})

const normalizeSound = Effect.fnUntraced(function* (
  source: Source,
  output: string,
  encode: Encode,
) {
  if (source.audio_codec === null)
    return yield* new FfmpegError({ message: 'The file has no sound' })
  const wasCopied = checkAudioMatchesTarget(source)
  yield* encode(wasCopied ? buildAudioCopyArgs(source) : buildAudioNormalizeArgs(source))
  const planned = { soundSecs: source.soundSecs }
  const { soundSecs } = yield* finishedTracks(output, planned, SOURCE_TOLERANCE_SECS)
  return { secs: soundSecs, wasCopied }
})

/** A hardware encoder stays in use when its decoder can't read the clip. */
const encodeVideoNormalized = (source: Source, encoder: HwInfo, encode: Encode) =>
  withOrWithout('hwaccel decode', source, encoder.hw_encoder !== 'None', (hwDecode) =>
    // Not every FFmpeg can map the colours.
    withOrWithout('tone mapping', source, source.colours.isHdr, (toneMap) =>
      withOrWithoutLoudnorm(source, (loudnorm) =>
        encode(buildVideoNormalizeArgs(source, { encoder, hwDecode, toneMap, loudnorm })),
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
