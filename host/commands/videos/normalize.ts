import { Effect, Exit } from 'effect'
import type { FfmpegProgress } from '../../../common/media'
import type {
  NormalizeAudioInput,
  NormalizeBatchProgress,
  NormalizeItem,
  NormalizeResult,
  NormalizeVideoInput,
} from '../../../common/videos'
import { intoTaskResult } from '../../lib/media/taskResult'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { HardwareAccel, recommendedConcurrency } from '../../services/HardwareAccel'
import { asFileTask, asTask } from '../../services/TaskState'
import { normalizeItem, type RunFfmpeg, type Wanted } from './normalizeItem'

/**
 * Brings clips and voice-overs to the one format in which they can be joined. The results keep the
 * order of the items; one that fails doesn't stop the others.
 */
export const normalizeBatch = (
  batchId: string,
  items: NormalizeItem[],
  onItemDone: (progress: NormalizeBatchProgress) => void,
  onProgress: (progress: FfmpegProgress) => void = () => {},
) =>
  asTask(`normalize-batch-${batchId}`, outputsOf(items), (task) =>
    Effect.gen(function* () {
      const runner = yield* FfmpegRunner
      const hardware = yield* HardwareAccel
      // Tried out for the first clip that needs it; many batches only copy or hold sounds alone.
      const encoder = yield* Effect.cached(hardware.detectHwEncoder)

      const telling = (itemId: string) => runTelling(runner, itemId, onProgress)

      let completed = 0
      let skipped = 0
      const finish = Effect.fnUntraced(function* (item: NormalizeItem) {
        const exit = yield* Effect.exit(
          task.untilCancelled(normalizeItem(item, encoder, telling(item.id))),
        )
        const output = Exit.isSuccess(exit) ? exit.value : null
        const result: NormalizeResult = {
          ...intoTaskResult(item.id, item.output_path, exit),
          duration_secs: output?.secs ?? null,
        }
        if (output?.wasCopied) skipped++
        completed++
        onItemDone({ completed, total: items.length, skipped, result })
        return result
      })
      const clips = yield* EncodedClips
      // The next clips are looked at while others are encoded.
      const concurrency = recommendedConcurrency() + 2
      return yield* Effect.forEach(items, finish, { concurrency }).pipe(Effect.ensuring(clips.trim))
    }),
  )

export const normalizeVideo = (
  taskId: string,
  input: NormalizeVideoInput,
  onProgress: (progress: FfmpegProgress) => void,
) => normalizeOne(taskId, { ...input, media_type: 'video' }, onProgress)

export const normalizeAudio = (
  taskId: string,
  input: NormalizeAudioInput,
  onProgress: (progress: FfmpegProgress) => void,
) => normalizeOne(taskId, { ...input, media_type: 'audio' }, onProgress)

/** Does it under the page's task id, and tells how far it is. */
const normalizeOne = (
  taskId: string,
  wanted: Wanted,
  onProgress: (progress: FfmpegProgress) => void,
) => {
  const normalize = Effect.gen(function* () {
    const runner = yield* FfmpegRunner
    const hardware = yield* HardwareAccel
    const clips = yield* EncodedClips
    const runFfmpeg = runTelling(runner, taskId, onProgress)
    yield* normalizeItem(wanted, hardware.detectHwEncoder, runFfmpeg).pipe(
      Effect.ensuring(clips.trim),
    )
  })
  return asFileTask(taskId, wanted.output_path, [wanted.input_path], normalize)
}

const runTelling =
  (
    runner: FfmpegRunner['Service'],
    taskId: string,
    onProgress: (progress: FfmpegProgress) => void,
  ): RunFfmpeg =>
  (args, secs) =>
    runner.run(taskId, args, secs && Math.trunc(secs * 1e6), onProgress)

const outputsOf = (items: NormalizeItem[]) => items.map(({ output_path }) => output_path)
