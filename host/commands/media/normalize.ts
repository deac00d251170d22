/*
 * Brings a batch of clips and sounds into one common format, several at once, as one cancellable
 * task. An item is inspected first; if it already matches, its tracks are copied, else it is
 * encoded, and the written file is then checked for its length. Clips that need encoding go
 * through a shared store, which may hand back one that was made before. Where an aid such as
 * hardware decoding fails, the same work is tried again without it.
 */
import { stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Effect, Exit } from 'effect'
import type {
  HwInfo,
  NormalizeBatchProgress,
  NormalizeItem,
  NormalizeResult,
} from '../../../common/media'
import type { FfmpegError } from '../../lib/errors'
import { log } from '../../lib/log'
import { having, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import { intoTaskResult } from '../../lib/media/taskResult'
import { isJoinable } from '../../lib/media/tracks'
import { finishedTracks, SOME_SOUND, writeWhole } from '../../lib/media/wholeFile'
import { tryIo } from '../../lib/tryIo'
import { readyFolder } from '../../lib/whileAnswering'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { HardwareAccel, recommendedConcurrency } from '../../services/HardwareAccel'
import { asTask } from '../../services/TaskState'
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
} from './normalizeArgs'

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

      // These counts are shared by all items that run at once. Nothing is yielded between the
      // increments and the report, so no two reports carry the same `completed`.
      let completed = 0
      let skipped = 0
      const finish = Effect.fnUntraced(function* (item: NormalizeItem) {
        // As an exit, a failure becomes a value: the item gets a result with a null duration, and
        // the loop goes on.
        const exit = yield* Effect.exit(task.untilCancelled(normalizeItem(item, encoder)))
        const output = Exit.isSuccess(exit) ? exit.value : null
        const result: NormalizeResult = {
          ...intoTaskResult(item.id, item.output_path, exit),
          duration_secs: output?.secs ?? null,
        }
        // Counts clips taken from the store as well as those whose tracks were copied.
        if (output?.wasCopied) skipped++
        completed++
        onProgress({ completed, total: items.length, skipped, result })
        return result
      })
      const clips = yield* EncodedClips
      // The next clips are looked at while others are encoded.
      const concurrency = recommendedConcurrency() + 2
      // Trimming waits until no item is running any more, and happens also when the batch fails or
      // is interrupted.
      return yield* Effect.forEach(items, finish, { concurrency }).pipe(Effect.ensuring(clips.trim))
    }),
  )

const outputsOf = (items: NormalizeItem[]) => items.map(({ output_path }) => output_path)

const normalizeItem = Effect.fnUntraced(function* (
  { input_path, output_path, media_type }: NormalizeItem,
  encoder: Effect.Effect<HwInfo>,
) {
  yield* readyFolder(dirname(output_path))
  const runner = yield* FfmpegRunner
  const isVideo = media_type === 'video'
  const inspection = runner.inspect(input_path).pipe(having(isVideo ? 'video' : 'audio'))
  const source = describeSource(input_path, yield* inspection)
  // Encoding and checking both use the path handed over here, not `output_path` itself.
  return yield* writeWhole(output_path, (partial) => {
    const encode: Encode = (args) => runner.inTurn(runner.runSimple([...args, partial]))
    return isVideo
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
  const planned = { pictureSecs: source.pictureSecs, soundSecs: source.pictureSecs }
  // Only described here; it runs where it is yielded or handed on, after the file has been
  // written.
  const check = finishedTracks(output, planned, SOURCE_TOLERANCE_SECS)

  // The comparison of known facts comes first, and the file itself is asked about only if that
  // succeeds.
  if (checkVideoMatchesTarget(source) && (yield* Effect.promise(() => isJoinable(source.path)))) {
    yield* withOrWithoutLoudnorm(source, (loudnorm) => encode(buildVideoCopyArgs(source, loudnorm)))
    return { secs: (yield* check).pictureSecs, wasCopied: true }
  }

  const clips = yield* EncodedClips
  // The first clip to get here sets off the detection; later ones share its answer.
  const hardware = yield* encoder
  // With size and modification time, these tell whether the same work was done before, so a source
  // changed in place counts as new. They name the aids that are wanted, even if the encoding has
  // to do without one.
  const args = buildVideoNormalizeArgs(source, bestEncoding(source, hardware))
  const { result, wasKept } = yield* clips.makeOnce(
    Effect.map(
      tryIo(() => stat(source.path)),
      ({ size, mtimeMs }) => [size, mtimeMs, args],
    ),
    output,
    encodeVideoNormalized(source, hardware, encode),
    check,
  )
  return { secs: result.pictureSecs, wasCopied: wasKept }
})

const normalizeSound = Effect.fnUntraced(function* (
  source: Source,
  output: string,
  encode: Encode,
) {
  // Either way FFmpeg writes a new file, and the length is measured there rather than taken from
  // the source.
  const wasCopied = checkAudioMatchesTarget(source)
  yield* encode(wasCopied ? buildAudioCopyArgs(source) : buildAudioNormalizeArgs(source))
  const { soundSecs } = yield* finishedTracks(output, SOME_SOUND, SOURCE_TOLERANCE_SECS)
  return { secs: soundSecs, wasCopied }
})

const bestEncoding = (source: Source, encoder: HwInfo) => ({
  encoder,
  hwDecode: encoder.hw_encoder !== 'None',
  toneMap: source.colours.isHdr,
  loudnorm: shouldLoudnorm(source),
})

/** A hardware encoder stays in use when its decoder can't read the clip. */
function encodeVideoNormalized(source: Source, encoder: HwInfo, encode: Encode) {
  const best = bestEncoding(source, encoder)
  // The innermost aid is given up first. With all three wanted, a clip that keeps failing is tried
  // eight times: four with hardware decoding (both, no loudnorm, no tone mapping, neither), then
  // the same four without it.
  return withOrWithout('hwaccel decode', source, best.hwDecode, (hwDecode) =>
    // Not every FFmpeg can map the colours.
    withOrWithout('tone mapping', source, best.toneMap, (toneMap) =>
      withOrWithoutLoudnorm(source, (loudnorm) =>
        encode(buildVideoNormalizeArgs(source, { encoder, hwDecode, toneMap, loudnorm })),
      ),
    ),
  )
}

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
  // Only an FFmpeg error leads to the second try, whose own failure is passed on. An interruption
  // isn't caught here.
  return attempt(true).pipe(
    Effect.catchTag('FfmpegError', (error) => {
      log.warn(`[normalize] retrying ${path} without ${aid} (${error.message})`)
      return attempt(false)
    }),
  )
}
